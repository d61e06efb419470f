/*
 * Renders a button that reports the opposite of its current state when pressed. It holds no state
 * itself: the parent keeps `isOpen`, passes it back, and shows or hides the list accordingly.
 */
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import { Button, ButtonIcon, type ButtonSize, ButtonText } from '#/components/Button';
import { useLocale } from '#/library/locale/LocaleProvider';
import { DentalProthesis } from './DentalProthesis';

type Props = {
  treatmentId: string;
  /**
   * Receives the wanted state, not the current one: `true` when the list was closed.
   */
  onToggle: (isOpen: boolean) => void;
  isOpen: boolean;
  size?: ButtonSize;
  /** The number of the treatment's lab work items. */
  count: number;
};

/** Shows and hides the lab work of a treatment in a list. */
export function TreatmentLabWorkTrigger({ treatmentId, onToggle, isOpen, size = 'xs', count }: Props) {
  const { numberFormatter } = useLocale();
  // Shared by both icons and the text so that they change colour together; undefined leaves the
  // button's own colour in place. With a count of 0 the label has no number, and with 3 it adds
  // the formatted number in brackets.
  const ink = isOpen ? 'text-primary-800' : undefined;
  return (
    <Button
      variant="outline"
      action="secondary"
      size={size}
      aria-expanded={isOpen}
      className={isOpen ? 'border-primary-300 bg-primary-100 web:hover:bg-primary-200' : undefined}
      onPress={() => onToggle(!isOpen)}
      testID={`lab-work-trigger-${treatmentId}`}
    >
      <ButtonIcon as={DentalProthesis} className={ink} />
      <ButtonText className={ink}>{count > 0 ? `الأعمال (${numberFormatter.format(count)})` : 'الأعمال'}</ButtonText>
      <ButtonIcon as={isOpen ? ChevronUp : ChevronDown} className={ink} />
    </Button>
  );
}
