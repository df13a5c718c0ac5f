/**
 * Gives the measuring function a type whose result may be null, so callers have to check it.
 */
declare module 'probe-image-size/sync' {
  export default function measure(content: Uint8Array): { width: number; height: number; mime: string } | null
}
