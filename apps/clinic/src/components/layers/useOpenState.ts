import { useCallback, useState } from 'react';

export type OpenState = { isOpen?: boolean; onOpen?: () => void; onClose?: () => void };

/** The state of a layer, which the caller may control by `isOpen`. */
export const useOpenState = ({ isOpen, onOpen, onClose }: OpenState) => {
  const [isOpenHere, setIsOpenHere] = useState(false);
  const open = useCallback(() => {
    setIsOpenHere(true);
    onOpen?.();
  }, [onOpen]);
  const close = useCallback(() => {
    setIsOpenHere(false);
    onClose?.();
  }, [onClose]);
  return { isOpen: isOpen ?? isOpenHere, open, close };
};
