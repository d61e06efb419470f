import type { ReactNode } from 'react';
import type { IconComponent } from '../Icon';
import type { Placement } from '../layers/popups.types';
import type { PillValue } from './pillValues';

type Named = {
  label: ReactNode;
  /** The label for screen readers, where it is more than a text. */
  textLabel?: string;
  icon?: IconComponent;
  /** Drawn in place of the icon. */
  leading?: ReactNode;
  disabled?: boolean;
  isFollowedByDivider?: boolean;
};

export type QuickActionPill = Named & { kind?: undefined; value: PillValue; hexColor?: string };
export type QuickActionPillGroupItem = Named & {
  value: PillValue;
  /** The value doesn't filter, such as "all". */
  isDefault?: boolean;
};
export type QuickActionPillGroup = Omit<Named, 'leading'> & {
  kind: 'group';
  items: readonly QuickActionPillGroupItem[];
  hasClearItem?: boolean;
  triggerLabel?: ReactNode;
  triggerLeading?: ReactNode;
  isActive?: boolean;
  placement?: Placement;
  openOnHover?: boolean;
  /** By default that of the row. */
  isAnchored?: boolean;
};
