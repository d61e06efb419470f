import { type Href, Link } from 'expo-router';
import type { Ref } from 'react';
import { Pressable, type PressableProps, type View } from 'react-native';
import { ripple } from '../ripple';

export type LinkProps = Omit<PressableProps, 'ref'> & {
  href: Href;
  ref?: Ref<View>;
  push?: boolean;
  replace?: boolean;
  dismissTo?: boolean;
  /** Android's ripple may spread beyond the link's edges. */
  borderless?: boolean;
};

/** A link with the platform's feedback to a touch. */
export const LinkWithNativeFeedbackPressable = ({
  href,
  push,
  replace,
  dismissTo,
  borderless = false,
  ...props
}: LinkProps) => (
  <Link href={href} push={push} replace={replace} dismissTo={dismissTo} asChild>
    <Pressable android_ripple={{ ...ripple('rgba(120, 120, 120, 0.2)'), borderless }} {...props} />
  </Link>
);
