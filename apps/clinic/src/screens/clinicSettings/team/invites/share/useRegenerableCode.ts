import { useMemo, useState } from 'react';
import { trpc } from '#/library/api/trpc';
import { usePluralFormatting } from '#/library/locale/usePluralFormatting';
import { createLogger } from '#/library/logging/createLogger';
import { useReaderGender } from '#/library/user/useReaderGender';
import type { InviteRow } from '../inviteRow';
import { type MintedCode, mintedCodeStillNewest } from './codeState';
import { regenerateCodeFailureMessage } from './regenerateCodeFailureMessage';

const logger = createLogger('useRegenerableCode');

export type RegenerableCode = {
  /** The invitation with the code that was created here, unless there is a newer one. */
  invite: InviteRow;
  minted: MintedCode | undefined;
  regenerate: () => Promise<void>;
  isRegenerating: boolean;
  failure: string | undefined;
};

/** Requests a new code from the server and uses it at once, before the row is synced. */
export const useRegenerableCode = (invite: InviteRow, organizationId: string): RegenerableCode => {
  const gender = useReaderGender();
  const formatting = usePluralFormatting();
  const [held, setHeld] = useState<MintedCode>();
  const [isRegenerating, setIsRegenerating] = useState(false);
  const [failure, setFailure] = useState<string>();
  const minted = mintedCodeStillNewest(invite, held) ?? undefined;
  // Cleared for good: this older code must not come back if the newer one disappears from the invitation.
  if (held && !minted) setHeld(undefined);

  const regenerate = async () => {
    setIsRegenerating(true);
    setFailure(undefined);
    try {
      const made = await trpc.invite.regenerateCode.mutate({ organizationId, inviteId: invite.id });
      setHeld({ code: made.code, codeExpiresAt: new Date(made.codeExpiresAt).toISOString() });
    } catch (error) {
      logger.error('Failed to regenerate invite code', error);
      setFailure(regenerateCodeFailureMessage(error, { gender, formatting }));
    } finally {
      setIsRegenerating(false);
    }
  };

  const shown = useMemo(
    () => (minted ? { ...invite, code: minted.code, code_expires_at: minted.codeExpiresAt } : invite),
    [invite, minted],
  );
  return { invite: shown, minted, regenerate, isRegenerating, failure };
};
