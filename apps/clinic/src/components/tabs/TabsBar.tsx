import type { ReactNode, Ref } from 'react';
import { ScrollView, type ScrollViewProps, View } from 'react-native';
import { mergeClasses } from '../../utils/mergeClasses';
import { HeadlessLink, type HeadlessLinkProps } from '../links/HeadlessLink';
import { Text } from '../Text';
import { useIsTouch } from '../viewport';

type BarProps = {
  children: ReactNode;
  className?: string;
  scrollRef?: Ref<ScrollView>;
  onLayout?: ScrollViewProps['onLayout'];
};

/** The pages of one record, in a row with a line under the one that is shown. */
export function TabsBar({ children, className, scrollRef, onLayout }: BarProps) {
  const isTouch = useIsTouch();
  return (
    <ScrollView
      ref={scrollRef}
      horizontal
      onLayout={onLayout}
      keyboardShouldPersistTaps="handled"
      showsHorizontalScrollIndicator={!isTouch}
      className="w-full grow-0 border-outline-200 border-b"
      contentContainerClassName={mergeClasses('flex-row gap-6 px-4', className)}
    >
      {children}
    </ScrollView>
  );
}

export const Tab = ({ children, ...props }: Omit<HeadlessLinkProps, 'children'> & { children: ReactNode }) => (
  <HeadlessLink {...props} className={mergeClasses('h-11 shrink-0 justify-center', props.className)}>
    {({ isActive }) => (
      <>
        <Text
          className={mergeClasses(
            'text-sm',
            isActive ? 'font-semibold text-primary-700' : 'font-medium text-typography-600',
          )}
        >
          {children}
        </Text>
        {isActive && <View className="absolute inset-x-0 bottom-0 h-0.5 bg-primary-600" />}
      </>
    )}
  </HeadlessLink>
);
