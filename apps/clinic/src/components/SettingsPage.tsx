import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { ScreenHeader } from './ScreenHeader';

const column = 'w-full max-w-2xl self-center';

type Props = { title: string; className?: string; children: ReactNode };

/** One page of the settings: a column that stands in line with its title. */
export const SettingsPage = ({ title, className, children }: Props) => (
  <View className="flex-1 bg-background-0">
    <View className={column}>
      <ScreenHeader title={title} />
    </View>
    <ScrollView contentContainerClassName={mergeClasses(column, 'grow', className)} keyboardShouldPersistTaps="handled">
      {children}
    </ScrollView>
  </View>
);
