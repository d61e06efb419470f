import { useEffect, useState } from 'react';
import { ActivityIndicator } from 'react-native';

const SHOWN_AFTER_MS = 300;

type Props = { size?: 'small' | 'large'; label?: string; colorClassName?: string };

/** Something is on its way. What arrives at once shows no spinner at all. */
export function Spinner({ size = 'small', label = 'جارٍ التحميل', colorClassName = 'accent-primary-600' }: Props) {
  const [isShown, setIsShown] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsShown(true), SHOWN_AFTER_MS);
    return () => clearTimeout(timer);
  }, []);
  return isShown ? <ActivityIndicator aria-label={label} size={size} colorClassName={colorClassName} /> : null;
}
