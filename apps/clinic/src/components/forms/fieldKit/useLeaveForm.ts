import { useForm } from 'react-final-form';
import { canLeaveForm } from '../canLeaveForm';
import { hasEntries } from './fillIn';

/** For a button that closes a form layer: asks about unsaved input, as the layer itself does. */
export const useLeaveForm = (onClose: () => void) => {
  const form = useForm();
  return async () => {
    if (await canLeaveForm({ isSubmitting: form.getState().submitting, isDirty: hasEntries(form) })) onClose();
  };
};
