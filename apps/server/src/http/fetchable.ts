/** `fetch` takes no address with a name and a password in it, and would write both on the console: they go into a header. */
export const fetchable = (address: string): { href: string; headers: Record<string, string> } => {
  const url = new URL(address);
  const [username, password] = [url.username, url.password].map(decodeURIComponent);
  url.username = '';
  url.password = '';
  const key = username || password ? Buffer.from(`${username}:${password}`).toString('base64') : undefined;
  return { href: url.href, headers: key ? { authorization: `Basic ${key}` } : {} };
};
