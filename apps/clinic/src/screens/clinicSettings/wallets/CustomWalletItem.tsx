/*
 * Renders one custom wallet as a list row with its icon, name, kind and the actions that the user
 * may take. Permissions and the archived state together decide which actions appear. Editing is
 * handed to the parent through onEdit, while archiving, restoring and deleting come from
 * useWalletActions, which gets the wallet's id and label.
 */
import Archive from 'lucide-react-native/icons/archive';
import ArchiveRestore from 'lucide-react-native/icons/archive-restore';
import Trash from 'lucide-react-native/icons/trash-2';
import { ArchivableName } from '#/components/ArchivedBadge';
import { Icon } from '#/components/Icon';
import { ActionsMenu, type MenuAction } from '#/components/layers/ActionsMenu';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { useCan } from '#/library/permissions/useCan';
import type { CustomWallet } from '#/records/money/wallets/useCustomWallets';
import { useWalletLabel } from '#/records/money/wallets/useWalletLabel';
import { EditButton } from '../EditButton';
import { useWalletActions } from './useWalletActions';
import { walletKindOf } from './walletKinds';

type Props = { wallet: CustomWallet; variant: 'odd' | 'even'; onEdit: () => void };

/** A wallet that the clinic added, unlike the default wallet of each currency. */
export function CustomWalletItem({ wallet, variant, onEdit }: Props) {
  const label = useWalletLabel().customWalletLabel(wallet);
  // Editing and deleting are separate permissions. Archiving and restoring have none of their own
  // here and follow the edit permission.
  const { ok: canEdit } = useCan({ on: 'wallets', action: 'edit' });
  const { ok: canDelete } = useCan({ on: 'wallets', action: 'delete' });
  const { restore, askToArchive, askToDelete } = useWalletActions(wallet.id, label);
  const { textValue: kind, icon } = walletKindOf(wallet.kind);
  // The row needs only to know whether a date is set, not which one.
  const isArchived = Boolean(wallet.archived_at);

  // One menu place serves both directions: an archived wallet offers to be restored, any other to
  // be archived. Restoring is called directly, while the other path goes through askToArchive.
  const archiving: MenuAction = isArchived
    ? { id: 'restore', label: 'إلغاء الأرشفة', icon: ArchiveRestore, onPress: restore }
    : { id: 'archive', label: 'أرشفة', icon: Archive, onPress: askToArchive };
  // With only the delete permission the menu has one entry, and with neither permission the list
  // is empty and the menu button is not rendered. The edit button beside it also disappears while
  // the wallet is archived, so such a wallet has to be restored before it can be edited.
  const actions: MenuAction[] = [
    ...(canEdit ? [archiving] : []),
    ...(canDelete ? [{ id: 'delete', label: 'حذف', icon: Trash, isDestructive: true, onPress: askToDelete }] : []),
  ];
  return (
    <ListDetailItem
      testID={`wallet-${wallet.id}`}
      variant={variant}
      media={<Icon as={icon} className={`size-5 text-typography-600 ${isArchived ? 'opacity-60' : ''}`} />}
      name={label}
      main={<ArchivableName text={label} isArchived={isArchived} isFeminine />}
      wrapMainWithText={false}
      sub={kind}
      actions={
        <>
          {canEdit && !isArchived && <EditButton label="تعديل" onPress={onEdit} testID={`edit-wallet-${wallet.id}`} />}
          {actions.length > 0 && <ActionsMenu place="row" actions={actions} testID={`wallet-menu-${wallet.id}`} />}
        </>
      }
    />
  );
}
