import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import { mergeClasses } from '#/utils/mergeClasses';
import { Button, ButtonIcon, type ButtonSize, ButtonText } from '../Button';
import type { IconComponent } from '../Icon';
import type { TriggerProps } from '../layers/ResponsiveLayer';
import { useSensitiveText } from '../sensitive/SensitiveText';
import { quickActionPillTriggerClassName } from './pillLook';

type Props = Omit<TriggerProps, 'aria-haspopup'> & {
  'aria-haspopup': TriggerProps['aria-haspopup'] | 'listbox';
  icon: IconComponent;
  /** The chosen value, or the filter's name. */
  text: string;
  /** The accessible label, where the text alone does not say what it filters. */
  label?: string;
  /** The text is personal data, such as a patient's treatment. */
  isSensitive?: boolean;
  /** The filter is active. */
  isActive: boolean;
  isDisabled?: boolean;
  size?: ButtonSize;
  testID?: string;
};

/** A pill that shows a filter's value, and opens its choices. */
export function QuickFilterTrigger({
  icon,
  text,
  label = text,
  isSensitive = false,
  isActive,
  isDisabled = false,
  size = 'xs',
  ...trigger
}: Props) {
  const sensitive = useSensitiveText();
  return (
    <Button
      {...trigger}
      size={size}
      variant="outline"
      isDisabled={isDisabled}
      aria-label={label}
      // The pill fits into the narrowest row, however long its text is.
      className={mergeClasses('min-w-0 max-w-72 shrink', quickActionPillTriggerClassName(isActive, isDisabled))}
    >
      <ButtonIcon as={icon} className="shrink-0" />
      <ButtonText numberOfLines={1} className="text-xs" {...(isSensitive && sensitive)}>
        {text}
      </ButtonText>
      <ButtonIcon as={trigger['aria-expanded'] ? ChevronUp : ChevronDown} className="shrink-0" />
    </Button>
  );
}
