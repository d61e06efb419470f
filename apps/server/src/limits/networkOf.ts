/** The part of an IPv6 address that a provider gives to one customer, who then has billions of addresses. */
const GROUPS_OF_CUSTOMER = 4;

/**
 * Where a request comes from, as limits count it: an IPv4 address, or all IPv6 addresses of one connection.
 *
 *     networkOf('2001:db8:1:2::7') // '2001:db8:1:2'
 */
export const networkOf = (address: string): string => {
  const ipv4 = /(?:^|:)(\d+(?:\.\d+){3})$/.exec(address)?.[1];
  if (ipv4 || !address.includes(':')) return ipv4 ?? address;
  const [head = '', tail] = address.split('::');
  const [first, last] = [head, tail ?? ''].map((part) => part.split(':').filter(Boolean)) as [string[], string[]];
  const zeros = tail === undefined ? 0 : Math.max(0, 8 - first.length - last.length);
  return [...first, ...Array<string>(zeros).fill('0'), ...last].slice(0, GROUPS_OF_CUSTOMER).join(':');
};
