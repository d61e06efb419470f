/*
 * Renders a link whose classes and children depend on whether its `href` is active, or a plain box
 * if there is none.
 */
import type { Href } from 'expo-router';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { type LinkProps, LinkWithNativeFeedbackPressable } from './LinkWithNativeFeedbackPressable';
import { useIsLinkActive } from './useIsLinkActive';

type HeadlessLinkProps = Omit<LinkProps, 'href' | 'children'> & {
  href?: Href;
  activeClassName?: string;
  inactiveClassName?: string;
  /**
   * A function gets `isActive`, in place of the press state that a `Pressable` would pass.
   */
  children?: ReactNode | ((state: { isActive: boolean }) => ReactNode);
};

/** An unstyled link that knows whether its screen is shown. Without `href`, it is only a box. */
export function HeadlessLink({
  href,
  className,
  activeClassName,
  inactiveClassName,
  children,
  ...props
}: HeadlessLinkProps) {
  // Called before the return for a missing `href`, since hooks must run in the same order in each
  // rendering.
  const isActive = useIsLinkActive(href);
  const classes = mergeClasses(className, isActive ? activeClassName : inactiveClassName);
  const content = typeof children === 'function' ? children({ isActive }) : children;
  // The box takes only classes and content; the other props are left out.
  if (!href) return <View className={classes}>{content}</View>;
  return (
    <LinkWithNativeFeedbackPressable
      href={href}
      className={classes}
      aria-current={isActive ? 'page' : undefined}
      {...props}
    >
      {content}
    </LinkWithNativeFeedbackPressable>
  );
}
