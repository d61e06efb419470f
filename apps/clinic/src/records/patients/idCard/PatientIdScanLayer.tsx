import IdCard from 'lucide-react-native/icons/id-card';
import { Button, ButtonIcon } from '#/components/Button';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { useOpenState } from '#/components/layers/useOpenState';
import { IdCardScanner } from './IdCardScanner';

const TITLE = 'مسح بطاقة الهوية';

/** The button in the patient form that opens the scanner for identity cards. */
export function PatientIdScanLayer({ disabled }: { disabled: boolean }) {
  const { isOpen, open, close } = useOpenState({});
  return (
    <ResponsiveLayer
      title={TITLE}
      testID="id-card-layer"
      isOpen={isOpen}
      onOpen={open}
      onClose={close}
      trigger={(trigger) => (
        <Button
          {...trigger}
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
      <IdCardScanner onDone={close} />
    </ResponsiveLayer>
  );
}
