/** Text as the servers expect it in `uuids`: base64 of its UTF-8 bytes. */
export const base64Codec = { encode: (text: string): string => btoa(String.fromCharCode(...new TextEncoder().encode(text))) }
