import type { ReactNode } from 'react';
import { ScrollView, type ScrollViewProps, View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import type { HeaderProps } from './Header';
import { ScreenHeader } from './ScreenHeader';

const column = 'w-full max-w-2xl self-center';

type Props = Pick<HeaderProps, 'title' | 'headerRight'> &
  Pick<ScrollViewProps, 'stickyHeaderIndices'> & { className?: string; children: ReactNode };

/** One page of the settings: a column that stands in line with its title. */
export const SettingsPage = ({ title, headerRight, stickyHeaderIndices, className, children }: Props) => (
  <View className="flex-1 bg-background-0">
    <View className={column}>
      <ScreenHeader title={title} headerRight={headerRight} />
    </View>
    <ScrollView
      contentContainerClassName={mergeClasses(column, 'grow', className)}
      keyboardShouldPersistTaps="handled"
      stickyHeaderIndices={stickyHeaderIndices}
    >
      {children}
    </ScrollView>
  </View>
);
