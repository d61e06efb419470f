import { allPermissions } from './registry.ts';
import type { ResolvedPermissions } from './resolvePermissions.ts';

export const PERMISSIONS_CLAIM_WARN_BYTES = 6144;

export type SyncRuleClaims = { my_uoa_ids: string[]; colleague_uoa_ids: string[] } & Record<string, string[]>;

/** The user's permissions as lists of clinic ids: the rules of the sync can only search in lists. */
export const buildSyncRuleClaims = ({
  resolved,
  allOrgUoas,
  subjectUserId,
}: {
  resolved: ResolvedPermissions;
  allOrgUoas: readonly { id: string; user_id: string | null }[];
  subjectUserId: string;
}): SyncRuleClaims => {
  const ids = (isSubject: boolean) =>
    allOrgUoas.filter((row) => (row.user_id === subjectUserId) === isSubject).map((row) => row.id);
  const claims: SyncRuleClaims = { my_uoa_ids: ids(true), colleague_uoa_ids: ids(false) };
  for (const { on, action } of allPermissions) {
    claims[`${on}_${action}_orgs`] = Object.entries(resolved.byOrg)
      .filter(([, map]) => map[on]?.[action])
      .map(([organizationId]) => organizationId);
  }
  return claims;
};

/** The size of the claims in bytes. Warns if a token with them would be too large for the header of a request. */
export const checkPermissionsClaimSize = (
  claims: object,
  extraClaims?: object,
  warn: (message: string) => void = console.warn,
): number => {
  const bytes = new TextEncoder().encode(JSON.stringify({ ...claims, ...extraClaims })).length;
  if (bytes > PERMISSIONS_CLAIM_WARN_BYTES) {
    warn(
      `[permission-checker] resolved permissions claim is ${bytes} bytes (> 6144 warning threshold). Headed toward the ~8 KB Authorization-header ceiling. The cleanup path is dropping byOrg from the JWT and reconstructing it on the client from the flat arrays + registry — purely a resolver change.`,
    );
  }
  return bytes;
};
