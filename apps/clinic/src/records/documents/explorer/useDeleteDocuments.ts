/*
 * Guards the deletion of documents with a permission check and a confirmation. `askToDelete` first
 * asks `refusalOf` for a reason against it, and only without one does it open the dialog whose
 * button calls `onDelete`. `refusalOf` is also returned by itself, so that callers can get the
 * reason without opening a dialog.
 */
import { useAlert, useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { documentDisplayName } from '#/library/files/documentNames';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { ExplorerDocument } from '../ExplorerDocument';
import type { FileExplorerProps } from './FileExplorer.types';

type Options = Pick<FileExplorerProps, 'onDelete'> & Required<Pick<FileExplorerProps, 'canWrite'>>;

/** Says that nothing was deleted, since some documents belong to treatments whose files the user may not delete. */
const documentDeleteRefusedMessage = (refused: number, requested: number) =>
  requested === 1
    ? 'لا يمكنك حذف هذا الملف، لأنه مرتبط بمعالجة لا تملك صلاحية حذف ملفاتها.'
    : `لا يمكنك حذف ${refused} من الملفات المحددة، لأنها مرتبطة بمعالجات لا تملك صلاحية حذف ملفاتها، لذا لم يُحذف أي ملف.`;

/** Asks before documents are deleted. If one of them may not be, all stay. */
export const useDeleteDocuments = ({ canWrite, onDelete }: Options) => {
  const alert = useAlert();
  const confirm = useConfirmDestructiveAction();
  const { numberFormatter } = useLocale();

  // Null means that all may be deleted, which also holds for an empty list. If 2 of 5 are refused,
  // the message names the 2; for a single document it has its own wording without a number.
  const refusalOf = (documents: readonly ExplorerDocument[]) => {
    const refused = documents.filter((document) => !canWrite(document, 'delete')).length;
    return refused > 0 ? documentDeleteRefusedMessage(refused, documents.length) : null;
  };

  // The order matters: nothing is asked for an empty list, and a refusal ends in an alert, so the
  // confirmation never appears for a selection that is refused in part.
  const askToDelete = (documents: readonly ExplorerDocument[]) => {
    if (documents.length === 0) return;
    const refusal = refusalOf(documents);
    if (refusal) return alert('حذف', refusal, [{ text: 'حسناً' }]);
    const count = numberFormatter.format(documents.length);
    confirm({
      about: documents.length === 1 ? documentDisplayName(documents[0]?.name) : undefined,
      message:
        documents.length === 1
          ? 'سيُحذف الملف نهائياً ولا يمكن استعادته.'
          : `ستُحذف الملفات المحددة (${count}) نهائياً ولا يمكن استعادتها.`,
      destructiveActionLabel: 'حذف',
      // Passes on the same array that was checked and counted above. The result isn't awaited
      // here.
      onDestructiveActionPress: () => void onDelete(documents),
    });
  };

  return { refusalOf, askToDelete };
};
