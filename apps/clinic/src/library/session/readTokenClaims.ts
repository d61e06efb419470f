import { decodeBase64Url } from '@quorvelane/domain/permissions/assurance';

export type TokenClaims = {
  sub?: string;
  exp?: number;
  email?: string;
  phone?: string;
  aal?: string;
  /** Names the session, which keeps its name when it is renewed or shows its second factor. */
  session_id?: string;
  /** Of a token for the sync stream: names the run of the server that made it. */
  start?: string;
  /** Such a token only tells its user's device of the ban. */
  banned?: boolean;
};

/** What an access token says of itself, unchecked: only the server can tell whether it is true. */
export const readTokenClaims = (accessToken: string): TokenClaims => {
  try {
    return JSON.parse(decodeBase64Url(accessToken.split('.')[1] ?? ''));
  } catch {
    return {};
  }
};
