/*
 * Joins a menu to a layer with the options for counting payments. Choosing the menu's last item
 * sets `isOpen`, which opens the layer; the close button and the layer's own `onClose` both reset
 * it. The chosen basis isn't kept here but passes through to the options.
 */
import Calculator from 'lucide-react-native/icons/calculator';
import { type ReactNode, useRef, useState } from 'react';
import type { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import type { menuParts } from '#/components/layers/MenuParts';
import type { FocusRef } from '#/components/layers/Modal.types';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { BalanceMenu } from './BalanceMenu';
import { PaidBasisOptions, type PaidBasisOptionsProps } from './PaidBasisOptions';

/**
 * Both the item's visible label and its `textValue`, so the two can't drift apart.
 */
const LABEL = 'تغيير طريقة الحساب';

type Props = PaidBasisOptionsProps & {
  /**
   * The item gets this ID as it is, and the button that opens the menu gets it with "-menu" added.
   */
  linkTestID: string;
  /** The other entries of the menu. */
  children?: (parts: typeof menuParts) => ReactNode;
};

/** The menu of an account's balance, with an item that opens the choice of how payments count in a period. */
export function PaidBasisLink({ linkTestID, children, ...options }: Props) {
  const [isOpen, setIsOpen] = useState(false);
  // Shared by the close button and `initialFocusRef`, so focus starts on that button when the
  // layer opens.
  const closeRef = useRef<View>(null);
  const close = () => setIsOpen(false);
  return (
    <>
      <BalanceMenu testID={`${linkTestID}-menu`}>
        {(parts) => (
          <>
            {children?.(parts)}
            <parts.Item key="paid-basis" textValue={LABEL} onPress={() => setIsOpen(true)} testID={linkTestID}>
              <parts.Icon as={Calculator} />
              <parts.Label>{LABEL}</parts.Label>
            </parts.Item>
          </>
        )}
      </BalanceMenu>
      <ResponsiveLayer
        title={options.title}
        isOpen={isOpen}
        onClose={close}
        initialFocusRef={closeRef as FocusRef}
        footer={
          <Button ref={closeRef} variant="outline" action="secondary" onPress={close}>
            <ButtonText>إغلاق</ButtonText>
          </Button>
        }
      >
        <PaidBasisOptions {...options} />
      </ResponsiveLayer>
    </>
  );
}
