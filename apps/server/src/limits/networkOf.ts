/**
 * Where a request comes from, as limits count it: an IPv4 address, or all IPv6 addresses that a provider gives to one
 * customer (a /56).
 *
 *     networkOf('2001:db8:1:2ff::7') // '2001:db8:1:2'
 */
export const networkOf = (address: string): string => {
  const ipv4 = /(?:^|:)(\d+(?:\.\d+){3})$/.exec(address)?.[1];
  if (ipv4 || !address.includes(':')) return ipv4 ?? address;
  const [head = '', tail] = address.split('::');
  const [first, last] = [head, tail ?? ''].map((part) => part.split(':').filter(Boolean)) as [string[], string[]];
  const zeros = tail === undefined ? 0 : Math.max(0, 8 - first.length - last.length);
  const groups = [...first, ...Array<string>(zeros).fill('0'), ...last];
  // Of the fourth group, the last two digits are the customer's own.
  return [...groups.slice(0, 3), groups[3]?.slice(0, -2) || '0'].join(':');
};
