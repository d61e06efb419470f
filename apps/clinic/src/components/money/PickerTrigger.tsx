/*
 * Draws the pressable box that shows a picker's current choice and passes the picker's own props
 * on to `Pressable`. Those are spread after the box's role, label and tab index, so they win where
 * both set one. Read-only takes out the key handler last, because the spread would bring it back,
 * and hides the chevron.
 */
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import { Pressable, View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Icon, type IconComponent } from '../Icon';
import type { PickerTriggerProps } from '../pickers/BasePicker';
import { WalletLabel } from './WalletLabel';

type Props = Partial<PickerTriggerProps> & {
  isOpen: boolean;
  isInvalid?: boolean;
  /** Shows the value only, and can't be pressed. */
  isReadOnly?: boolean;
  /**
   * If absent or empty, the placeholder shows in a quieter colour and the spoken name is
   * `accessibilityLabel` alone.
   */
  label?: string;
  /** Shown while nothing is chosen. */
  placeholder: string;
  /**
   * Read before the value: "Currency" with the label "USD" is announced as "Currency: USD".
   */
  accessibilityLabel: string;
  /** Data attributes with the chosen value. */
  dataSet: Record<string, string>;
  icon?: IconComponent;
  className?: string;
  testID?: string;
};

/** The small box beside an amount that opens the choice of its currency, wallet or unit. */
export const PickerTrigger = ({
  isOpen,
  isInvalid = false,
  isReadOnly = false,
  label,
  placeholder,
  accessibilityLabel,
  icon,
  className,
  disabled,
  ...trigger
}: Props) => (
  <Pressable
    role={isReadOnly ? undefined : 'button'}
    aria-label={`${accessibilityLabel}${label ? `: ${label}` : ''}`}
    tabIndex={isReadOnly ? -1 : 0}
    disabled={disabled || isReadOnly}
    className={mergeClasses(
      'h-11 shrink-0 flex-row items-center gap-1.5 rounded-md border border-outline-400 bg-background-0 px-3',
      isOpen && 'border-primary-600',
      isInvalid && 'border-error-600',
      disabled && 'opacity-40',
      className,
    )}
    {...trigger}
    {...(isReadOnly && { onKeyDown: undefined })}
  >
    {icon && <Icon as={icon} className="size-4 text-typography-600" />}
    <View className="max-w-40 flex-row">
      <WalletLabel label={label || placeholder} className={label ? undefined : 'text-typography-500'} />
    </View>
    {!isReadOnly && <Icon as={isOpen ? ChevronUp : ChevronDown} className="size-4 text-typography-600" />}
  </Pressable>
);
