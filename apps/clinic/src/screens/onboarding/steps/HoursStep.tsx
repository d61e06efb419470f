/*
 * Two onboarding steps around the same schedule editor, one for the clinic and one for the member.
 * Each adds a heading and a `subject`, while saving is left to the editor: the parent's
 * `handleRef` and `onSaved` pass through untouched. Only the clinic's step proposes hours, taken
 * from the country of the organization.
 */
import type { ComponentProps } from 'react';
import { View } from 'react-native';
import { useOrganizationCountry } from '#/library/locale/useOrganizationCountry';
import type { ReaderGender } from '#/library/user/gendered';
import { InlineScheduleEditor } from '#/records/schedules/editor/InlineScheduleEditor';
import { onboardingCopy } from '../onboardingCopy';
import { hoursPresetFor } from './hoursPresetFor';
import { StepHeading } from './StepHeading';

/**
 * Picked from the editor's own props, so a change of their types there shows up here when
 * compiling.
 */
type Props = Pick<ComponentProps<typeof InlineScheduleEditor>, 'organizationId' | 'handleRef' | 'onSaved'>;

/** The clinic's hours, beginning with those that are usual in its country. */
export const HoursStep = (props: Props) => (
  <View testID="hours-step" className="gap-5">
    <StepHeading title="متى تعمل العيادة؟" note="بدأنا بالأوقات المعتادة في بلدك، ويمكن تعديلها الآن أو لاحقًا." />
    <InlineScheduleEditor subject="clinic" clinicPreset={hoursPresetFor(useOrganizationCountry())} {...props} />
  </View>
);

/** The member's own hours. */
export const MyScheduleStep = ({ gender, ...props }: Props & { gender: ReaderGender }) => (
  <View testID="my-schedule-step" className="gap-5">
    <StepHeading
      title={onboardingCopy(gender).myScheduleQuestion}
      note="تظهر مواعيدك في هذه الأوقات، ويمكن تعديلها في أي وقت."
    />
    <InlineScheduleEditor subject="member" {...props} />
  </View>
);
