/*
 * Combines the scan button and the scanner in one layer whose open state belongs to the parent.
 * The scanner receives onClose as onDone, so the layer closes by itself after a card was read.
 */
import IdCard from 'lucide-react-native/icons/id-card';
import { Button, ButtonIcon } from '#/components/Button';
import { fieldButton } from '#/components/fieldButton';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { IdCardScanner } from './IdCardScanner';

/**
 * Also names the button for screen readers, as it shows only an icon.
 */
const TITLE = 'مسح بطاقة الهوية';

/**
 * disabled affects the button alone and is not passed to the layer.
 */
type Props = { isOpen: boolean; onOpen: () => void; onClose: () => void; disabled: boolean };

/** The button in the patient form that opens the scanner for identity cards. */
export function PatientIdScanLayer({ disabled, ...openState }: Props) {
  return (
    <ResponsiveLayer
      title={TITLE}
      testID="id-card-layer"
      {...openState}
      trigger={(trigger) => (
        <Button
          {...trigger}
          {...fieldButton}
          variant="outline"
          action="secondary"
          className="w-11 px-0"
          aria-label={TITLE}
          isDisabled={disabled}
          testID="patient-scan-id"
        >
          <ButtonIcon as={IdCard} />
        </Button>
      )}
    >
      <IdCardScanner onDone={openState.onClose} />
    </ResponsiveLayer>
  );
}
