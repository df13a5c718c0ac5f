/** What is said of an IPv4 address in the words of IPv6. */
const OLD_ADDRESS = /^::ffff:(\d+(\.\d+){3})$/i
const PARTS = 8
const PARTS_OF_A_LINE = 4

/** The line that an address belongs to: a home has one old address, but endless new ones, whose first half is the same. */
export function lineOf(address: string): string {
  const old = OLD_ADDRESS.exec(address)
  if (old || !address.includes(':')) return old ? old[1] : address
  const [start, end = []] = address.split('::').map((half) => half.split(':').filter(Boolean))
  const parts = [...start, ...Array<string>(Math.max(0, PARTS - start.length - end.length)).fill('0'), ...end]
  return parts
    .slice(0, PARTS_OF_A_LINE)
    .map((part) => parseInt(part, 16).toString(16))
    .join(':')
}
