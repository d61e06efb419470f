import { ActivityIndicator } from 'react-native';
import { useIsLate } from './useIsLate';

type Props = { size?: 'small' | 'large'; label?: string; colorClassName?: string };

/** A spinner that appears only after a moment, so that short waits show none. */
export const Spinner = ({ size = 'small', label = 'جارٍ التحميل', colorClassName = 'accent-primary-600' }: Props) =>
  useIsLate(true) ? <ActivityIndicator aria-label={label} size={size} colorClassName={colorClassName} /> : null;
