import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Platform, ScrollView, View } from 'react-native';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { hiddenSides, scrollToShow } from './edges';

type Props = {
  /** Where the item lies that must be in sight. */
  shown?: { x: number; width: number };
  children: ReactNode;
};

/** A row that fades out at the edges beyond which more of it lies. */
export function FadingHorizontalScroller({ shown, children }: Props) {
  const view = useRef<ScrollView>(null);
  const isRtl = useLocale().direction === 'rtl';
  const [offset, setOffset] = useState<number | null>(null);
  const [content, setContent] = useState(0);
  const [visible, setVisible] = useState(0);
  const furthest = Math.max(0, content - visible);
  // Browsers count a right-to-left row backwards from its start; phones count from the left.
  const origin = Platform.OS === 'web' && isRtl ? furthest : 0;
  const left = offset === null ? (isRtl ? furthest : 0) : origin + offset;
  const hidden = hiddenSides({ left, content, visible });

  // Once for each item: afterwards the row may be scrolled away from it.
  const done = useRef<Props['shown']>(undefined);
  useEffect(() => {
    if (!shown || shown === done.current || !content || !visible) return;
    done.current = shown;
    const wanted = scrollToShow(shown, { left, content, visible });
    if (wanted !== left) view.current?.scrollTo({ x: wanted - origin, animated: true });
  }, [shown, content, visible, left, origin]);

  return (
    <View className="h-full shrink grow">
      <ScrollView
        ref={view}
        horizontal
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) => setOffset(nativeEvent.contentOffset.x)}
        onContentSizeChange={setContent}
        onLayout={({ nativeEvent }) => setVisible(nativeEvent.layout.width)}
        contentContainerClassName="grow items-center gap-1.5 px-2"
      >
        {children}
      </ScrollView>
      {hidden.left && (
        <View className="pointer-events-none absolute inset-y-0 left-0 w-8 bg-linear-to-r from-primary-800 to-transparent dark:from-primary-100" />
      )}
      {hidden.right && (
        <View className="pointer-events-none absolute inset-y-0 right-0 w-8 bg-linear-to-l from-primary-800 to-transparent dark:from-primary-100" />
      )}
    </View>
  );
}
