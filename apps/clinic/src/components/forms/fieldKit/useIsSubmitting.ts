import { useFormState } from 'react-final-form';

/** For disabling fields while their form is being saved: it closes afterwards, and changes would be lost. */
export const useIsSubmitting = () => useFormState({ subscription: { submitting: true } }).submitting === true;
