export type TokenClaims = { sub?: string; exp?: number; email?: string; phone?: string };

/** What an access token says of itself, unchecked: only the server can tell whether it is true. */
export const readTokenClaims = (accessToken: string): TokenClaims => {
  try {
    const payload = (accessToken.split('.')[1] ?? '').replaceAll('-', '+').replaceAll('_', '/');
    const bytes = Uint8Array.from(atob(payload), (character) => character.charCodeAt(0));
    return JSON.parse(new TextDecoder().decode(bytes));
  } catch {
    return {};
  }
};
