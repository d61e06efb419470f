import { useFormState } from 'react-final-form';

/** While a form is being saved nothing in it may change: it closes as saved, and the change would be lost. */
export const useIsSubmitting = () => useFormState({ subscription: { submitting: true } }).submitting === true;
