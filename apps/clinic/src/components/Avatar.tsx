import { Image, View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { SensitiveMedia } from './sensitive/SensitiveText';
import { Text } from './Text';

const sizes = {
  sm: { box: 'size-8', text: 'text-xs' },
  md: { box: 'size-10', text: 'text-sm' },
  lg: { box: 'size-16', text: 'text-xl' },
};

type Props = { name: string; photo?: string | null; size?: keyof typeof sizes; className?: string };

/** A person's face, or the first letter of their name. */
export const Avatar = ({ name, photo, size = 'md', className }: Props) => (
  <View
    aria-hidden
    className={mergeClasses(
      'items-center justify-center overflow-hidden rounded-full bg-primary-100',
      sizes[size].box,
      className,
    )}
  >
    {photo ? (
      <SensitiveMedia>
        <Image source={{ uri: photo }} className="h-full w-full" />
      </SensitiveMedia>
    ) : (
      <Text className={mergeClasses('font-medium text-primary-800', sizes[size].text)}>{name.trim().charAt(0)}</Text>
    )}
  </View>
);
