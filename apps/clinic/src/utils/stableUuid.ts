import { derivedId } from '@quorvelane/domain/derivedIds';
import { sha256 } from './sha256';

/** Always the same UUID for a text in a clinic. Two offline devices that add the same thing under it add one row. */
export const stableUuid = async (organizationId: string, text: string): Promise<string> =>
  derivedId(organizationId, await sha256(text));
