/** Until what has just been built is on the screen. */
export const untilPainted = () => new Promise<void>((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
