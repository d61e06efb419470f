import { useCallback, useState } from 'react';

/** The error of a whole form, for forms that fail not only when they are submitted. */
export const useFormError = () => {
  const [error, setError] = useState<string | null>(null);
  const clearError = useCallback(() => setError(null), []);
  return { error, setError, clearError };
};
