import { useEffect, useState } from 'react';

const MARKED_MS = 2000;

/** Which row of a list was saved a moment ago: it stands out for a while. */
export const useMarkedRow = () => {
  const [saved, setSaved] = useState<{ id: string } | null>(null);
  useEffect(() => {
    if (!saved) return;
    const timer = setTimeout(() => setSaved(null), MARKED_MS);
    return () => clearTimeout(timer);
  }, [saved]);
  return { savedId: saved?.id ?? null, mark: (id: string) => setSaved({ id }) };
};
