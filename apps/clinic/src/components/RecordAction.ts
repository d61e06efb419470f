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
  /** The right that the action needs; whoever shows the action checks it. */
  ability?: Ability;
};

export type RecordActionOptions<Subject> = {
  onEdit?: (subject: Subject) => void;
  /** How many actions there may be of one type: somebody may have several numbers to call. */
  maxActionsPerType?: number;
  /** Short labels. */
  isCompact?: boolean;
  /** Called once a number was copied, for menus that close before the label can say so. */
  onCopied?: () => void;
};
