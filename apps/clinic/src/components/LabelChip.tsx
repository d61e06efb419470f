/*
 * Draws a label as a rounded chip whose fill, border, words and icons are tinted from one colour
 * lookup. The same words go either into a button or into a plain view, depending on whether a
 * press has something to do. The remove button stands beside that part rather than inside it, so
 * pressing one doesn't press the other.
 */
import Check from 'lucide-react-native/icons/check';
import X from 'lucide-react-native/icons/x';
import { Pressable, View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { SearchHighlightedText } from './HighlightedText';
import { Icon, type IconComponent } from './Icon';
import { useGetAccessibleColors } from './useGetAccessibleColors';

type Props = {
  label: { id?: string; label: string | null; hex_color?: string | null };
  size?: 'xs' | 'sm';
  iconComponent?: IconComponent | null;
  /** Marked where it occurs in the name. */
  searchTerm?: string;
  /** Drawn in a stronger colour, as one that was just added. */
  highlighted?: boolean;
  /** With `onToggle`, the chip is a checkbox. */
  isSelected?: boolean;
  /**
   * Wins over `onEdit`: when both are given, a press toggles and `onEdit` isn't called.
   */
  onToggle?: () => void;
  onEdit?: () => void;
  /**
   * Spoken before the name, and only while the chip is an edit button; a checkbox is called by the
   * name alone.
   */
  editAccessibilityLabel?: string;
  /**
   * Adds a second button after the words. In a picker it leaves the tab order, but can still be
   * pressed.
   */
  onRemove?: () => void;
  /** The chip stands in a picker, whose keys lead to its button. */
  isInPicker?: boolean;
  removeAccessibilityLabel?: string;
  className?: string;
  testID?: string;
};

/** A label that the clinic has defined, in its colour. */
export function LabelChip({
  label: { label, hex_color },
  size = 'xs',
  iconComponent,
  searchTerm,
  highlighted = false,
  isSelected = false,
  onToggle,
  onEdit,
  editAccessibilityLabel = 'تعديل',
  onRemove,
  isInPicker = false,
  removeAccessibilityLabel = 'إزالة',
  className,
  testID,
}: Props) {
  const colors = useGetAccessibleColors()(hex_color);
  // Without this, a null label would be spoken as the word "null" in the composed button names.
  const name = label ?? '';
  const onPress = onToggle ?? onEdit;
  // `sm` is the larger size. The smaller chip gets the wider `hitSlop`, which evens out the touch
  // areas: the remove button comes to 28 + 2 × 4 = 36 when large, and 16 + 2 × 10 = 36 when small.
  const isLarge = size === 'sm';
  // The check mark needs `onToggle` as well as `isSelected`; without `onToggle`, a selected chip
  // shows only the stronger background.
  const words = (
    <>
      {onToggle && isSelected && <Icon as={Check} className="size-3.5" color={colors.icon} />}
      {iconComponent && <Icon as={iconComponent} className="size-3.5" color={colors.icon} />}
      <SearchHighlightedText
        text={name}
        searchTerm={searchTerm}
        numberOfLines={1}
        className={mergeClasses('shrink font-medium', isLarge ? 'text-sm' : 'text-xs')}
        style={{ color: colors.text }}
      />
    </>
  );
  // `min-w-0 shrink` lets a long name be cut within the chip's width, instead of pushing the
  // remove button out.
  const inner = 'h-full min-w-0 shrink flex-row items-center gap-1 rounded-full px-2';
  return (
    <View
      testID={testID}
      className={mergeClasses(
        'max-w-full flex-row items-center rounded-full border',
        isLarge ? 'h-9' : 'h-6',
        className,
      )}
      style={{
        backgroundColor: highlighted || isSelected ? colors.highlighted : colors.background,
        borderColor: colors.border,
      }}
    >
      {onPress ? (
        <Pressable
          role={onToggle ? 'checkbox' : 'button'}
          aria-checked={onToggle && isSelected}
          aria-label={onToggle ? name : `${editAccessibilityLabel} ${name}`}
          hitSlop={isLarge ? 4 : 10}
          onPress={onPress}
          className={inner}
        >
          {words}
        </Pressable>
      ) : (
        <View className={inner}>{words}</View>
      )}
      {onRemove && (
        <Pressable
          role="button"
          tabIndex={isInPicker ? -1 : 0}
          aria-label={`${removeAccessibilityLabel} ${name}`}
          hitSlop={isLarge ? 4 : 10}
          onPress={onRemove}
          className={mergeClasses('me-1 items-center justify-center rounded-full', isLarge ? 'size-7' : 'size-4')}
          style={{ backgroundColor: colors.removeBackground }}
        >
          <Icon as={X} className="size-3.5" color={colors.icon} />
        </Pressable>
      )}
    </View>
  );
}
