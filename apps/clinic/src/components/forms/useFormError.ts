import { useCallback, useState } from 'react';

/** Why a whole form was not saved, for forms whose failures don't come from their submission alone. */
export const useFormError = () => {
  const [error, setError] = useState<string | null>(null);
  const clearError = useCallback(() => setError(null), []);
  return { error, setError, clearError };
};
