import { useNullableSystem } from '../library/data/liveQueries';
import { generateStableHexColor } from '../utils/labelColorUtils';
import { mergeClasses } from '../utils/mergeClasses';
import { ProfileImage, ProfilePicture } from './ProfileImage';
import { PlainText } from './plain/PlainText';
import { PlainView } from './plain/PlainView';
import { useGetAccessibleColors } from './useGetAccessibleColors';

const sizes = {
  sm: { box: 'size-8', text: 'text-xs', bucket: 'sm' },
  md: { box: 'size-10', text: 'text-sm', bucket: 'md' },
  lg: { box: 'size-16', text: 'text-xl', bucket: 'md' },
} as const;

type Props = {
  name: string;
  /** The user whose picture is looked up. */
  userId?: string | null;
  /** The address of a picture that is known already. */
  photo?: string | null;
  size?: keyof typeof sizes;
  className?: string | false;
};

const OVER_THE_LETTER = 'absolute inset-0 rounded-full';

/** A person's picture, or the first letter of their name while it loads and where there is none. */
export function Avatar({ name, userId, photo, size = 'md', className }: Props) {
  const colors = useGetAccessibleColors()(generateStableHexColor(name));
  const { box, text, bucket } = sizes[size];
  const isSignedIn = useNullableSystem() !== null;
  return (
    <PlainView
      aria-hidden
      className={mergeClasses('items-center justify-center rounded-full', box, className)}
      style={{ backgroundColor: colors.highlighted }}
    >
      <PlainText className={`font-medium ${text}`} style={{ color: colors.text }}>
        {name.trim().charAt(0)}
      </PlainText>
      {photo && <ProfilePicture uri={photo} className={OVER_THE_LETTER} />}
      {userId && isSignedIn && <ProfileImage userId={userId} bucket={bucket} className={OVER_THE_LETTER} />}
    </PlainView>
  );
}
