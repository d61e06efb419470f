/*
 * Maps each lab work status to the icon and the badge tone that represent it, with `Record` types
 * that make the compiler reject a map that lacks a status.
 */
import Check from 'lucide-react-native/icons/check';
import CircleDot from 'lucide-react-native/icons/circle-dot';
import Hourglass from 'lucide-react-native/icons/hourglass';
import PackageCheck from 'lucide-react-native/icons/package-check';
import Send from 'lucide-react-native/icons/send';
import type { BadgeTone } from '#/components/Badge';
import type { IconComponent } from '#/components/Icon';
import type { LabWorkStatus } from './labWorkStatus';

export const STATUS_ICON_MAP: Readonly<Record<LabWorkStatus, IconComponent>> = {
  to_be_sent_to_lab: Hourglass,
  sent_to_lab: Send,
  received_by_lab: PackageCheck,
  under_work_by_lab: CircleDot,
  completed: Check,
};

/**
 * The three statuses between waiting and completed share the tone `info`, so only the icon or the
 * text tells them apart.
 */
export const STATUS_TONE_MAP: Readonly<Record<LabWorkStatus, BadgeTone>> = {
  to_be_sent_to_lab: 'neutral',
  sent_to_lab: 'info',
  received_by_lab: 'info',
  under_work_by_lab: 'info',
  completed: 'finished',
};
