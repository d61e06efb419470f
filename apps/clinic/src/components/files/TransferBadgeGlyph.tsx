/*
 * Chooses an icon and its movement from an upload's status and leaves the animation to
 * `GlyphMotion`. The fixed box clips the icon, so that a rising arrow disappears at its edge.
 */
import ArrowUp from 'lucide-react-native/icons/arrow-up';
import { View } from 'react-native';
import { Icon, type IconComponent } from '../Icon';
import { GlyphMotion } from './GlyphMotion';
import type { GlyphMotionProps } from './GlyphMotion.types';

type Status = 'pending' | 'uploading' | 'retrying' | 'paused' | 'succeeded' | 'failed';

const motions: Partial<Record<Status, GlyphMotionProps['motion']>> = {
  uploading: 'rise',
  pending: 'pulse',
  retrying: 'pulse',
};

type Props = {
  status: Status;
  icon: IconComponent;
  /** False keeps the icon still. */
  isActive?: boolean;
};

/** The icon on the badge that shows the state of a file's upload. */
export function TransferBadgeGlyph({ status, icon, isActive = true }: Props) {
  // Inactive badges and statuses without an entry, such as "paused", stay still. An inactive
  // "uploading" therefore also shows the caller's icon instead of the arrow.
  const motion = (isActive && motions[status]) || 'none';
  return (
    <View pointerEvents="none" className="size-5 items-center justify-center overflow-hidden">
      <GlyphMotion motion={motion}>
        <Icon as={motion === 'rise' ? ArrowUp : icon} className="size-4 text-background-0" />
      </GlyphMotion>
    </View>
  );
}
