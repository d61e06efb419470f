/*
 * Shows the tooth chart inline in three numbering systems, then once more through TeethSelect. The
 * ISO 3950 chart and TeethSelect edit the same selection, so a change in either also redraws the
 * read-only Palmer chart. The chart of primary teeth stands apart with a fixed value.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { TeethSelect } from '#/records/teeth/chart/TeethSelect';
import { TeethSelectContent } from '#/records/teeth/chart/TeethSelectContent';
import type { ToothId } from '#/records/teeth/toothIds';
import { Sample } from './Sample';

export function TeethSection() {
  // Starts with two teeth, so the read-only chart has something to show before the first press.
  const [teeth, setTeeth] = useState<ToothId[]>(['Tooth36', 'Tooth37']);
  return (
    <>
      <Sample title="للاختيار، وللعرض بترقيم بالمر، والأسنان المؤقّتة بالترقيم العالميّ">
        <View className="w-[358px] max-w-full">
          <TeethSelectContent numberingSystem="iso_3950" value={teeth} onChange={setTeeth} />
        </View>
        <View className="w-72">
          <TeethSelectContent numberingSystem="palmer" value={teeth} readOnly />
        </View>
        <View className="w-72">
          <TeethSelectContent numberingSystem="uns" dentition="primary" value={['Tooth55']} readOnly />
        </View>
      </Sample>
      <Sample title="في نافذة">
        <TeethSelect numberingSystem="iso_3950" value={teeth} onChange={setTeeth} />
      </Sample>
    </>
  );
}
