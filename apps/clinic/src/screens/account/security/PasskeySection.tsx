/*
 * Lists the account's passkeys, deletes one after a confirmation, and opens the dialog that adds
 * another. A row disappears only when `reload` has brought a new list, since nothing is removed
 * locally.
 */
import KeyRound from 'lucide-react-native/icons/key-round';
import Trash from 'lucide-react-native/icons/trash-2';
import { View } from 'react-native';
import { useAlert } from '#/components/alert/useConfirm';
import { IconButton } from '#/components/IconButton';
import { IconTile } from '#/components/IconTile';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { SectionHeader } from '#/components/SectionHeader';
import { confirmAsync } from '#/library/confirmAsync';
import { createLogger } from '#/library/logging/createLogger';
import { deletePasskey, type Passkey } from '#/library/session/passkeys/passkeyClient';
import type { SecurityDialogName } from './SecurityDialog';
import { RowButton } from './SignInSection';

type Props = { passkeys: Passkey[]; reload: () => void; onOpen: (dialog: SecurityDialogName) => void };

const UNNAMED = 'مفتاح مرور';
const logger = createLogger('SecuritySettings');

export function PasskeySection({ passkeys, reload, onOpen }: Props) {
  const alert = useAlert();
  // Declining ends it without a reload. After agreement the reload runs on both paths, because the
  // `catch` swallows the error and control falls through to it.
  const remove = async ({ id, friendly_name }: Passkey) => {
    const isAgreed = await confirmAsync({
      title: 'حذف مفتاح المرور',
      message: `هل تريد حذف مفتاح المرور "${friendly_name || UNNAMED}"؟`,
      confirmLabel: 'حذف',
      isDestructive: true,
    });
    if (!isAgreed) return;
    try {
      // A failure arrives here as an exception, not as a returned `error` as with the calls for
      // second factors, hence the `try`.
      await deletePasskey(id);
    } catch (error) {
      logger.error('Failed to delete passkey', error);
      // The alert gives a fixed text, and the error itself goes only to the log.
      alert('خطأ', 'فشل حذف مفتاح المرور', [{ text: 'حسنًا' }]);
    }
    // Also after a failure: the passkey may be gone already.
    reload();
  };
  return (
    <>
      <SectionHeader title="مفاتيح المرور" />
      {passkeys.map((passkey) => (
        <ListDetailItem
          key={passkey.id}
          testID="passkey"
          media={<IconTile icon={KeyRound} />}
          main={passkey.friendly_name || UNNAMED}
          actions={<IconButton icon={Trash} label="حذف مفتاح المرور" look="row" onPress={() => remove(passkey)} />}
        />
      ))}
      <View className="flex-row px-4 py-2">
        <RowButton label="إضافة مفتاح مرور" testID="add-passkey" onPress={() => onOpen('passkey')} />
      </View>
    </>
  );
}
