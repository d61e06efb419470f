import { decodeBase64Url } from '@quorvelane/domain/permissions/assurance';

export type TokenClaims = {
  sub?: string;
  exp?: number;
  /** When the token was made, by the server's clock, in seconds. */
  iat?: number;
  email?: string;
  phone?: string;
  aal?: string;
  /** The session's id, which stays when it is renewed or verified with a second factor. */
  session_id?: string;
  /** In tokens for the sync stream: the run of the server that made it. */
  start?: string;
  /** The user is banned: this token only tells their device so. */
  banned?: boolean;
};

/** The claims of an access token. They are unverified: only the server can check its signature. */
export const readTokenClaims = (accessToken: string): TokenClaims => {
  try {
    return JSON.parse(decodeBase64Url(accessToken.split('.')[1] ?? ''));
  } catch {
    return {};
  }
};
