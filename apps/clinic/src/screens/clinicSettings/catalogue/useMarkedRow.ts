import { useEffect, useState } from 'react';

const MARKED_MS = 2000;

/** The row that was just saved, which a list highlights for a moment. */
export const useMarkedRow = () => {
  const [saved, setSaved] = useState<{ id: string } | null>(null);
  useEffect(() => {
    if (!saved) return;
    const timer = setTimeout(() => setSaved(null), MARKED_MS);
    return () => clearTimeout(timer);
  }, [saved]);
  return { savedId: saved?.id ?? null, mark: (id: string) => setSaved({ id }) };
};
