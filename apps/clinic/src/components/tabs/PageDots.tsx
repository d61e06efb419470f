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
 * Which of some pages is shown, and the way to the others: with a mouse or a keyboard there is no other.
 *
 *     <PageDots count={pages.length} currentIndex={index} onSelect={setIndex} />
 */
export function PageDots({ count, currentIndex, onSelect }: Props) {
  const { numberFormatter } = useLocale();
  const isTouch = useIsTouch();
  return (
    <View
      // What fingers need above and below the dots may lie in the space around them.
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
