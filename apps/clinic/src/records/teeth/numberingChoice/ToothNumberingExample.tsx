/*
 * Shows the Arabic name of one tooth, the upper right first molar, beside its number in the given
 * system. The name is fixed text, so it has to change together with `Tooth16`.
 */
import { View } from 'react-native';
import { Text } from '#/components/Text';
import { ToothNumberListFor } from '../ToothNumberList';
import type { ToothNumberingSystem } from '../toothIds';

type Props = { numberingSystem: ToothNumberingSystem; testID?: string };

/** An example of a numbering system: a tooth's name with its number. */
export const ToothNumberingExample = ({ numberingSystem, testID }: Props) => (
  <View testID={testID} className="flex-row flex-wrap items-center gap-2">
    <Text className="text-typography-500 text-xs">الرحى الأولى العلوية اليمنى:</Text>
    <ToothNumberListFor value={['Tooth16']} numberingSystem={numberingSystem} size="sm" hasTooltip={false} />
  </View>
);
