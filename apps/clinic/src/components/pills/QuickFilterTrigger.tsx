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
  /** What is chosen, or what can be. */
  text: string;
  /** What is spoken, where the text alone does not say what it filters. */
  label?: string;
  /** The text is personal, as a patient's treatment. */
  isSensitive?: boolean;
  /** It narrows the list down. */
  isActive: boolean;
  isDisabled?: boolean;
  size?: ButtonSize;
  testID?: string;
};

/** A pill that says what a list is filtered by, and opens the choice. */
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
      // However long the choice, all of the pill can be seen in the narrowest row.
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
