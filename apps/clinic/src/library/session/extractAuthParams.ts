const names = ['access_token', 'refresh_token', 'type', 'error_description', 'error_code'] as const;

export type AuthParams = Partial<Record<(typeof names)[number], string>>;

/** The parameters of a sign-in link. The service puts tokens into the fragment, which therefore wins over the query. */
export const extractAuthParams = (url: string): AuthParams => {
  const [address = '', fragment = ''] = url.split(/#(.*)/s);
  const query = address.split(/\?(.*)/s)[1] ?? '';
  const sources = [new URLSearchParams(fragment), new URLSearchParams(query)];
  return Object.fromEntries(
    names.flatMap((name) => {
      const value = sources.map((source) => source.get(name)).find(Boolean);
      return value ? [[name, value]] : [];
    }),
  );
};
