import { Modal } from 'react-native';
import type { ModalWindowProps } from './Modal.types';

/** A native window above all screens and open layers. */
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
