import { Modal } from 'react-native';
import type { ModalWindowProps } from './Modal.types';

/** What lies over all screens, and over the layers that are open. */
export const ModalWindow = ({ isShown, onShow, onBack, children }: ModalWindowProps) => (
  <Modal
    visible={isShown}
    transparent
    statusBarTranslucent
    navigationBarTranslucent
    onRequestClose={onBack}
    onShow={onShow}
  >
    {children}
  </Modal>
);
