import type { Ability } from '@quorvelane/domain/permissions';
import type { IconComponent } from './Icon';

/** Something that one can do with a person or a firm: call, write, edit, archive. Buttons and menus show it alike. */
export type RecordAction<Type extends string> = {
  id: string;
  type: Type | 'phone' | 'whatsapp' | 'edit' | 'archive' | 'unarchive';
  label: string;
  icon: IconComponent;
  iconWrapperClassName?: string;
  actionType?: 'primary' | 'negative';
  /** The number that is called, written to or copied. */
  phone?: string;
  onPress: () => void;
  /** Who shows the action checks it. */
  ability?: Ability;
};

export type RecordActionOptions<Subject> = {
  onEdit?: (subject: Subject) => void;
  /** The most calls, the most chats and the most copies. */
  maxActionsPerType?: number;
  /** Short labels. */
  isCompact?: boolean;
  /** For places that are gone before the label can say that a number was copied. */
  onCopied?: () => void;
};
