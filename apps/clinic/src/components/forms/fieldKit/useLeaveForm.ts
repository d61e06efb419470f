import { useForm } from 'react-final-form';
import { canLeaveForm } from '../canLeaveForm';
import { hasEntries } from './fillIn';

/** For a button in a form layer that closes it: asks as the layer itself does. */
export const useLeaveForm = (onClose: () => void) => {
  const form = useForm();
  return async () => {
    if (await canLeaveForm({ isSubmitting: form.getState().submitting, isDirty: hasEntries(form) })) onClose();
  };
};
