import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Text } from '#/components/Text';
import { mergeClasses } from '#/utils/mergeClasses';

type Props = {
  title: string;
  className?: string;
  /** Stands at the far end: small controls, or a few quiet words. */
  children?: ReactNode;
};

/** The first row of a panel, between its upper edge and what it shows. */
export const PanelTitle = ({ title, className, children }: Props) => (
  <View className={mergeClasses('-mt-4 min-h-12 flex-row items-center justify-between gap-3', className)}>
    <Text role="heading" aria-level={2} numberOfLines={1} className="shrink font-semibold text-base">
      {title}
    </Text>
    {children}
  </View>
);
