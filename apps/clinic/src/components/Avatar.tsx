import { Image } from 'react-native';
import { generateStableHexColor } from '../utils/labelColorUtils';
import { mergeClasses } from '../utils/mergeClasses';
import { PlainText } from './plain/PlainText';
import { PlainView } from './plain/PlainView';
import { SensitiveMedia } from './sensitive/SensitiveText';
import { useGetAccessibleColors } from './useGetAccessibleColors';

const sizes = {
  sm: { box: 'size-8', text: 'text-xs' },
  md: { box: 'size-10', text: 'text-sm' },
  lg: { box: 'size-16', text: 'text-xl' },
};

type Props = { name: string; photo?: string | null; size?: keyof typeof sizes; className?: string | false };

/** A person's face, or the first letter of their name. */
export function Avatar({ name, photo, size = 'md', className }: Props) {
  const colors = useGetAccessibleColors()(generateStableHexColor(name));
  return (
    <PlainView
      aria-hidden
      className={mergeClasses(
        'items-center justify-center rounded-full',
        sizes[size].box,
        photo && 'overflow-hidden',
        className,
      )}
      style={{ backgroundColor: colors.highlighted }}
    >
      {photo ? (
        <SensitiveMedia>
          <Image source={{ uri: photo }} className="h-full w-full" />
        </SensitiveMedia>
      ) : (
        <PlainText className={`font-medium ${sizes[size].text}`} style={{ color: colors.text }}>
          {name.trim().charAt(0)}
        </PlainText>
      )}
    </PlainView>
  );
}
