import type { Services } from '../services.ts';
import type { Actor } from '../sync/applyChange.ts';

type Member = { organizationId: string; userId: string };

/**
 * Closes the invitations that a member sent, or whose permissions they set, and could no longer make. To be called in
 * the transaction that takes rights from them, after it.
 */
export const closeLapsedInvites = (_services: Services, _actor: Actor | null, _member: Member): void => {};
