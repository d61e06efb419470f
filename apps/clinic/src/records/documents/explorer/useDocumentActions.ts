/*
 * Builds the menu entries for one document or a selection, from the state of their transfers and
 * the user's rights. The file ids lead to the engine's upload and download states, which decide
 * about sharing, downloading, keeping offline and the upload action. Entries that don't apply are
 * left out at the end, except that a refused deletion stays in the list with its reason. The work
 * itself is done by the callbacks in `operations`.
 */
import CircleArrowDown from 'lucide-react-native/icons/circle-arrow-down';
import CircleOff from 'lucide-react-native/icons/circle-off';
import Download from 'lucide-react-native/icons/download';
import Eye from 'lucide-react-native/icons/eye';
import Pause from 'lucide-react-native/icons/pause';
import Pencil from 'lucide-react-native/icons/pencil';
import Play from 'lucide-react-native/icons/play';
import RotateCw from 'lucide-react-native/icons/rotate-cw';
import Share2 from 'lucide-react-native/icons/share-2';
import SquareCheck from 'lucide-react-native/icons/square-check';
import Trash2 from 'lucide-react-native/icons/trash-2';
import type { MenuAction } from '#/components/layers/ActionsMenu';
import { canShareDocuments } from '#/library/files/sharing/shareDocuments';
import type { ExplorerDocument } from '../ExplorerDocument';
import { describeUploadView, UPLOAD_ACTION_LABEL, type UploadAction, uploadActionFor } from '../transfers/uploadView';
import { useEngineDownloadStates, useEngineUploadStates } from '../transfers/useEngineTransfers';
import type { FileExplorerProps } from './FileExplorer.types';

export type DocumentOperations = Pick<FileExplorerProps, 'onOpen' | 'onShare' | 'onDownload' | 'onKeepOffline'> &
  Required<Pick<FileExplorerProps, 'canWrite'>> & {
    /** Starts selecting with this document; absent while documents are being selected. */
    onSelect?: (document: ExplorerDocument) => void;
    onRename: (document: ExplorerDocument) => void;
    onUploadAction: (document: ExplorerDocument, action: UploadAction) => void;
    /** Absent for members who may delete none of the patient's documents. */
    onDelete: ((documents: readonly ExplorerDocument[]) => void) | undefined;
    /** Says why the documents may not be deleted; null if they may. */
    refusalOf: (documents: readonly ExplorerDocument[]) => string | null;
  };

/**
 * Has an icon for each upload action but 'none', for which no entry is made.
 */
const uploadIcons = { pause: Pause, resume: Play, retry: RotateCw };

/**
 * Runs one document after the other, so no two calls overlap. If one rejects, those after it are
 * not run.
 */
const forEachInOrder = async (
  documents: readonly ExplorerDocument[],
  run: (document: ExplorerDocument) => Promise<void>,
) => {
  for (const document of documents) await run(document);
};

/** The storage page quotes this label, where it says which files stay on the device. */
const keepingLabel = (areKept: boolean, count: number) => {
  // The label says what a press will do, not the present state: files that are kept get the text
  // for ending that.
  if (areKept) return 'إلغاء الإتاحة دون إنترنت';
  return count === 1 ? 'إبقاء الملف متاحاً دون إنترنت' : 'إبقاء الملفات متاحة دون إنترنت';
};

/** The actions that are possible now for one document, or for several at once. */
export const useDocumentActions = (
  documents: readonly ExplorerDocument[],
  operations: DocumentOperations,
): MenuAction[] => {
  // An empty array stands in for a missing `file_id`, so `flatMap` drops it: 'a', null, 'b'
  // becomes 'a', 'b'.
  const fileIds = documents.flatMap(({ file_id }) => file_id ?? []);
  const uploads = useEngineUploadStates(fileIds, true);
  const downloads = useEngineDownloadStates(fileIds, true);
  // The return for an empty selection has to stay below the hooks above, as React needs them to
  // run in the same order in each render.
  const [first] = documents;
  if (!first) return [];

  // Undefined for several documents, which removes the entries that make sense for one alone:
  // open, select, rename and the upload action.
  const single = documents.length === 1 ? first : undefined;
  const { onSelect, onDelete } = operations;
  // Null where the engine has no upload for the file.
  const uploadOf = ({ file_id }: ExplorerDocument) => uploads.get(file_id ?? '') ?? null;
  // Files that only another device has can't be shared or saved here. Among others, an error names them as missing.
  const isAnyThere = documents.some((document) => document.upload_status === 'succeeded' || uploadOf(document));
  // True only if all files are pinned; one without a download state counts as not pinned. With 2
  // of 3 pinned the entry therefore offers to keep them, and a press asks for that for all 3.
  const areKept = documents.every(({ file_id }) => downloads.get(file_id ?? '')?.pinned);
  // Combines what the engine knows with the status in the document's own row. `uploadActionFor` is
  // also told whether the engine has the upload at all, since the status alone doesn't show that.
  const uploadActionOf = (document: ExplorerDocument) => {
    const engineState = uploadOf(document);
    const coarseStatus = document.upload_status;
    const { status } = describeUploadView({ engineState, coarseStatus, coarseProgress: null, now: Date.now() });
    return uploadActionFor(status, engineState !== null);
  };
  // For several documents this is 'none', so no upload state is worked out for them.
  const uploadAction = single ? uploadActionOf(single) : 'none';

  // The order here is the order in the menu. A condition that fails leaves false or undefined in
  // its place, which the filter at the end takes out.
  const actions: (MenuAction | false | undefined)[] = [
    single && { id: 'open', label: 'فتح', icon: Eye, onPress: () => operations.onOpen(single) },
    single && onSelect && { id: 'select', label: 'تحديد', icon: SquareCheck, onPress: () => onSelect(single) },
    isAnyThere &&
      canShareDocuments(documents.length) && {
        id: 'share',
        label: 'مشاركة',
        icon: Share2,
        onPress: () => void operations.onShare(documents),
      },
    isAnyThere && {
      id: 'download',
      label: 'تنزيل',
      icon: Download,
      onPress: () => void forEachInOrder(documents, operations.onDownload),
    },
    {
      id: 'keep_offline',
      label: keepingLabel(areKept, documents.length),
      icon: areKept ? CircleOff : CircleArrowDown,
      // The target is the same for all documents, taken from `areKept` as it was when this was
      // rendered. A mixed selection thus ends up uniform instead of having each file toggled.
      onPress: () => void forEachInOrder(documents, (document) => operations.onKeepOffline(document, !areKept)),
    },
    single &&
      operations.canWrite(single, 'rename') && {
        id: 'rename',
        label: 'إعادة تسمية',
        icon: Pencil,
        iconWrapperClassName: '-scale-x-100',
        onPress: () => operations.onRename(single),
      },
    single &&
      uploadAction !== 'none' && {
        id: 'upload_action',
        label: UPLOAD_ACTION_LABEL[uploadAction],
        icon: uploadIcons[uploadAction],
        onPress: () => operations.onUploadAction(single, uploadAction),
      },
    onDelete && {
      id: 'delete',
      label: 'حذف',
      icon: Trash2,
      isDestructive: true,
      isApart: true,
      refusal: operations.refusalOf(documents),
      onPress: () => onDelete(documents),
    },
  ];
  // Leaves only real entries, which is what the return type promises.
  return actions.filter((action) => action !== false && action !== undefined);
};
