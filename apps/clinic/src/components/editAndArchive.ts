import type { Ability } from '@quorvelane/domain/permissions';
import Pencil from 'lucide-react-native/icons/pencil';
import { ArchiveIcon, ArchiveRestoreIcon } from './icons';

type Options = {
  /** The record with its article: "المريض". */
  noun: string;
  editLabel: string;
  isArchived: boolean;
  /** Short labels. */
  isCompact: boolean;
  onEdit: () => void;
  onArchive: () => void;
  onRestore: () => void;
  editAbility: Ability;
  archiveAbility: Ability;
};

/** The last actions of a record that is archived, not deleted: editing it, then archiving it or bringing it back. */
export const editAndArchive = (options: Options) => {
  const { noun, editLabel, isArchived, isCompact, onEdit, onArchive, onRestore, editAbility, archiveAbility } = options;
  const edit = {
    id: 'edit',
    type: 'edit',
    label: isCompact ? 'تعديل' : editLabel,
    icon: Pencil,
    iconWrapperClassName: 'rtl:-scale-x-100',
    onPress: onEdit,
    ability: editAbility,
  } as const;
  const restore = {
    id: 'unarchive',
    type: 'unarchive',
    label: isCompact ? 'إلغاء الأرشفة' : `إلغاء أرشفة ${noun}`,
    icon: ArchiveRestoreIcon,
    onPress: onRestore,
    ability: archiveAbility,
  } as const;
  const archive = {
    id: 'archive',
    type: 'archive',
    label: isCompact ? 'أرشفة' : `أرشفة ${noun}`,
    icon: ArchiveIcon,
    actionType: 'negative',
    onPress: onArchive,
    ability: archiveAbility,
  } as const;
  return [edit, isArchived ? restore : archive];
};
