/*
 * Gives one wallet three actions: restoring writes at once, while archiving and deleting write
 * only after the person confirms. Each write passes through one helper that pairs it with its own
 * failure text, so callers needn't handle errors themselves.
 */
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { tellFailure } from '#/components/tellFailure';
import { useSystem } from '#/library/data/liveQueries';
import { useTracking } from '#/library/tracking/useTracking';
import { deleteWallet, setWalletArchived } from '#/records/money/wallets/walletWrites';

/** Archives, restores or deletes a wallet. */
export const useWalletActions = (walletId: string, label: string) => {
  const { db } = useSystem();
  const { trackEvent } = useTracking();
  const confirm = useConfirmDestructiveAction();

  // The write has already begun when it arrives here, as callers pass its promise. The result is
  // truthy only on success, which archiving relies on.
  const tell = (write: Promise<void>, failure: string) => tellFailure('Wallets', write, failure);
  return {
    // Undoes askToArchive by writing false to the same flag.
    restore: () => tell(setWalletArchived(db, walletId, false), 'تعذّر إلغاء أرشفة المحفظة'),
    askToArchive: () =>
      confirm({
        title: 'أرشفة المحفظة',
        about: label,
        message:
          'لن تظهر المحفظة عند تسجيل معاملات جديدة. تبقى معاملاتها ومبالغها ورصيدها كما هي، وتبقى بطاقتها ظاهرة ما دام فيها رصيد. يمكنك إلغاء الأرشفة لاحقًا.',
        deletesNothing: true,
        destructiveActionLabel: 'أرشفة',
        onDestructiveActionPress: async () => {
          // Tracks the event only after the write went through, so failed attempts aren't counted.
          if (await tell(setWalletArchived(db, walletId, true), 'تعذّرت أرشفة المحفظة')) {
            trackEvent('wallet:archived', { kind: 'custom' });
          }
        },
      }),
    askToDelete: () =>
      confirm({
        title: 'حذف المحفظة',
        message: `ستعود كل المعاملات والمبالغ في «${label}» إلى المحفظة الافتراضية لعملتها، ولا يمكن التراجع عن ذلك. لإخفائها فقط تكفي الأرشفة.`,
        destructiveActionLabel: 'حذف',
        onDestructiveActionPress: () => tell(deleteWallet(db, walletId), 'تعذّر حذف المحفظة'),
      }),
  };
};
