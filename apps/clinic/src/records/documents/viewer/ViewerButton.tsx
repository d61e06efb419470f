/*
 * Draws an icon as a round button in one of three looks, with its label given to screen readers,
 * since no text is visible.
 */
import { Pressable } from 'react-native';
import { Icon, type IconComponent } from '#/components/Icon';
import { mergeClasses } from '#/utils/mergeClasses';

/**
 * `hitSlop` widens the touch area beyond the circle by 2 on each side; the larger `page` button
 * gets none.
 */
const looks = {
  tool: { box: 'size-10 bg-white/15 web:hover:bg-white/25 active:bg-white/30', icon: 'size-5', hitSlop: 2 },
  close: { box: 'size-10 bg-black web:hover:bg-white/25 active:bg-white/30', icon: 'size-6', hitSlop: 2 },
  page: { box: 'size-12 bg-black/60 web:hover:bg-black active:bg-black', icon: 'size-7', hitSlop: 0 },
};

type Props = {
  icon: IconComponent;
  label: string;
  /**
   * Without it the button looks like a `tool`.
   */
  look?: keyof typeof looks;
  /**
   * Reaches the `Pressable` through the spread, as does `testID`.
   */
  onPress: () => void;
  testID: string;
};

/** A round button over a picture. */
export function ViewerButton({ icon, label, look = 'tool', ...props }: Props) {
  const { box, icon: iconLook, hitSlop } = looks[look];
  return (
    <Pressable
      role="button"
      aria-label={label}
      hitSlop={hitSlop}
      className={mergeClasses('shrink-0 items-center justify-center rounded-full', box)}
      {...props}
    >
      <Icon as={icon} className={mergeClasses('text-white', iconLook)} />
    </Pressable>
  );
}
