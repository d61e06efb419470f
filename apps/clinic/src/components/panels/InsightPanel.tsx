import type { ReactNode } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { ResponsiveTooltip, ResponsiveTooltipText, ResponsiveTooltipTriggerText } from '../layers/ResponsiveTooltip';
import { Text } from '../Text';
import { Panel } from './Panel';

type Props = {
  title: string;
  /** Explains how the figures are computed. */
  tooltip?: string;
  subtitle?: string;
  /** At the end of the title's row: one small control. */
  headerRight?: ReactNode;
  className?: string;
  children: ReactNode;
};

const TITLE = { role: 'heading', 'aria-level': 2, className: 'font-semibold text-base' } as const;

/** The card around one chart or list of figures. It fills the height that it is given. */
export const InsightPanel = ({ title, tooltip, subtitle, headerRight, className, children }: Props) => (
  <Panel role="region" aria-label={title} className={mergeClasses('h-auto grow pt-0 pb-3', className)}>
    <View className="min-h-12 shrink-0 flex-row flex-wrap items-center justify-between gap-x-3 py-1">
      {tooltip ? (
        <ResponsiveTooltip
          title={title}
          trigger={(props) => (
            <View {...props}>
              <ResponsiveTooltipTriggerText {...TITLE}>{title}</ResponsiveTooltipTriggerText>
            </View>
          )}
        >
          <ResponsiveTooltipText>{tooltip}</ResponsiveTooltipText>
        </ResponsiveTooltip>
      ) : (
        <Text {...TITLE}>{title}</Text>
      )}
      {headerRight}
    </View>
    {subtitle && <Text className="text-typography-500 text-xs">{subtitle}</Text>}
    <View className="min-h-0 grow py-1">{children}</View>
  </Panel>
);
