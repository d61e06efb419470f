import { Pressable, View } from 'react-native';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { radioKeys } from '../radioKeys';
import { useIsTouch } from '../viewport';

type Props = {
  count: number;
  currentIndex: number;
  onSelect: (index: number) => void;
};

/**
 * Dots for pages that are swiped. Pressing one opens its page, which mouse and keyboard can't do otherwise.
 *
 *     <PageDots count={pages.length} currentIndex={index} onSelect={setIndex} />
 */
export function PageDots({ count, currentIndex, onSelect }: Props) {
  const { numberFormatter } = useLocale();
  const isTouch = useIsTouch();
  return (
    <View
      // The negative margin lets the touch targets reach into the space above and below.
      className={mergeClasses('max-w-full flex-row justify-center', isTouch && '-my-3')}
      {...radioKeys({ role: 'button' })}
    >
      {Array.from({ length: count }, (_, index) => {
        const isCurrent = index === currentIndex;
        return (
          <Pressable
            // biome-ignore lint/suspicious/noArrayIndexKey: a dot is its place.
            key={index}
            role="button"
            tabIndex={isCurrent ? 0 : -1}
            aria-label={`الصفحة ${numberFormatter.format(index + 1)} من ${numberFormatter.format(count)}`}
            accessibilityState={{ selected: isCurrent }}
            {...{ 'aria-current': isCurrent ? 'page' : undefined }}
            onPress={() => onSelect(index)}
            className={mergeClasses('shrink items-center justify-center rounded-md', isTouch ? 'size-11' : 'h-6 px-1')}
          >
            <View
              className={mergeClasses('h-2 rounded-full', isCurrent ? 'w-4 bg-primary-600' : 'w-2 bg-outline-300')}
            />
          </Pressable>
        );
      })}
    </View>
  );
}
