import Calculator from 'lucide-react-native/icons/calculator';
import { useRef, useState } from 'react';
import type { View } from 'react-native';
import { Button, ButtonText } from '../../../../components/Button';
import type { FocusRef } from '../../../../components/layers/Modal.types';
import { ResponsiveLayer } from '../../../../components/layers/ResponsiveLayer';
import { InlineAction } from '../../../../components/summary/InlineAction';
import { PaidBasisOptions, type PaidBasisOptionsProps } from './PaidBasisOptions';

type Props = PaidBasisOptionsProps & { linkTestID: string };

/** Opens the choice of how an account counts what was paid in a period. */
export function PaidBasisLink({ linkTestID, ...options }: Props) {
  const [isOpen, setIsOpen] = useState(false);
  const closeRef = useRef<View>(null);
  const close = () => setIsOpen(false);
  return (
    <ResponsiveLayer
      title={options.title}
      isOpen={isOpen}
      onClose={close}
      initialFocusRef={closeRef as FocusRef}
      trigger={() => (
        <InlineAction
          icon={Calculator}
          tone="secondary"
          className="me-4 self-end xl:self-center"
          onPress={() => setIsOpen(true)}
          testID={linkTestID}
        >
          تغيير طريقة الحساب
        </InlineAction>
      )}
      footer={
        <Button ref={closeRef} variant="outline" action="secondary" onPress={close}>
          <ButtonText>إغلاق</ButtonText>
        </Button>
      }
    >
      <PaidBasisOptions {...options} />
    </ResponsiveLayer>
  );
}
