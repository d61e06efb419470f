import { useEffect, useState } from 'react';
import { ActivityIndicator } from 'react-native';

const SHOWN_AFTER_MS = 300;

/** Something is on its way. What arrives at once shows no spinner at all. */
export function Spinner({ size = 'small', label = 'جارٍ التحميل' }: { size?: 'small' | 'large'; label?: string }) {
  const [isShown, setIsShown] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsShown(true), SHOWN_AFTER_MS);
    return () => clearTimeout(timer);
  }, []);
  return isShown ? <ActivityIndicator aria-label={label} size={size} colorClassName="accent-primary-600" /> : null;
}
