/*
 * Renders the same lists of teeth once for each numbering system, so that the systems can be
 * compared sample by sample. Below the lists, one short pair of teeth is repeated in four sizes,
 * in bold and without tooltips.
 */
import { View } from 'react-native';
import { ToothNumberListFor } from '#/records/teeth/ToothNumberList';
import { type ToothId, type ToothNumberingSystem, toothIds } from '#/records/teeth/toothIds';
import { Sample } from './Sample';

const systems: readonly (readonly [ToothNumberingSystem, string])[] = [
  ['iso_3950', 'ترقيم FDI'],
  ['uns', 'الترقيم العالميّ'],
  ['palmer', 'ترقيم بالمر'],
];

/**
 * Tests the first digit after "Tooth": Tooth16 and Tooth21 pass, Tooth36 and Tooth55 do not.
 */
const upperPermanent = toothIds.filter((tooth) => /Tooth[12]/.test(tooth));
/**
 * The joined ids serve as React keys, so no two examples may hold the same teeth in the same
 * order.
 */
const examples: readonly (readonly ToothId[])[] = [
  ['Tooth16'],
  ['Tooth18', 'Tooth12', 'Tooth11', 'Tooth21', 'Tooth36', 'Tooth37', 'Tooth46'],
  ['Tooth55', 'Tooth61', 'Tooth85'],
  [...upperPermanent, 'Tooth31'],
  toothIds,
  toothIds.filter((tooth) => !tooth.endsWith('1')),
];

export const ToothNumbersSection = () =>
  systems.map(([system, title]) => (
    <Sample key={system} title={title}>
      <View className="max-w-full gap-3">
        {examples.map((teeth) => (
          <ToothNumberListFor key={teeth.join()} value={teeth} numberingSystem={system} searchTerm="16 37" />
        ))}
      </View>
      <View className="max-w-full flex-row items-center gap-2">
        {(['2xs', 'sm', 'xl', '4xl'] as const).map((size) => (
          <ToothNumberListFor
            key={size}
            value={['Tooth11', 'Tooth46']}
            numberingSystem={system}
            size={size}
            bold
            hasTooltip={false}
          />
        ))}
      </View>
    </Sample>
  ));
