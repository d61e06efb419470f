import { useValue } from '@legendapp/state/react';
import { View } from 'react-native';
import { useFixedLanes } from '#/components/calendar/calendarContext';
import type { LaneHeadProps } from '#/components/calendar/weekView.types';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { textScalar$ } from '#/library/theme/scaling';
import { widthOfWords } from '#/library/theme/textExtent';
import { DoctorFace } from '#/records/team/DoctorFace';
import { mergeClasses } from '#/utils/mergeClasses';
import type { DoctorLanes } from './doctorLanes';

/** The width that a name needs beside it: for the face and the gaps. */
const BESIDE_NAME = 56;

/** The header of a doctor's lane. If a full name doesn't fit beside its face, all show first names below the faces. */
export function DoctorHead({ laneKey, width }: LaneHeadProps) {
  const { doctors, hasOtherVisits } = useFixedLanes<DoctorLanes>() ?? {};
  const doctor = doctors?.get(laneKey);
  const textScale = useValue(textScalar$);
  const isWide = [...(doctors?.values() ?? [])].every(
    ({ name }) => widthOfWords(name, 'sm', textScale) + BESIDE_NAME <= width,
  );
  return (
    <View
      testID={`lane-head-${laneKey}`}
      className={mergeClasses('items-center justify-center px-0.5', isWide ? 'flex-row gap-2' : 'gap-0.5')}
      style={{ width }}
    >
      {doctor ? (
        <>
          <DoctorFace userId={doctor.userId} name={doctor.name} className="size-6" />
          <SensitiveText
            numberOfLines={isWide ? 1 : 2}
            className={mergeClasses('text-center text-typography-800', isWide ? 'font-medium text-sm' : 'text-xs')}
          >
            {isWide ? doctor.name : doctor.shortName}
          </SensitiveText>
        </>
      ) : (
        <Text numberOfLines={2} className="text-center text-typography-600 text-xs">
          {hasOtherVisits ? 'بدون طبيب' : 'أخرى'}
        </Text>
      )}
    </View>
  );
}
