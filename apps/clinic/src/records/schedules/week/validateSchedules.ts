/*
 * Checks the open days of a week and returns messages by field path, such as
 * `days[1].segments[0].end`; an empty object means that nothing is wrong. The form with several
 * subjects runs the same check for each and puts the subject's prefix before the paths.
 */
import { hasLength } from './daySegments';
import { isTime, isWhole, type ScheduleFormValues, type SchedulesFormValues, subjectPrefix } from './scheduleWeek';

/** The errors by the paths of their fields. */
type Errors = Record<string, string>;

export const validateScheduleForm = ({ days }: ScheduleFormValues): Errors => {
  const errors: Errors = {};
  days.forEach(({ status, segments }, dayIndex) => {
    if (status !== 'open') return;
    segments.forEach((segment, index) => {
      const path = `days[${dayIndex}].segments[${index}]`;
      for (const edge of ['start', 'end'] as const) {
        const time: unknown = segment[edge];
        // An empty time is reported as missing, any other unusable value as a time that doesn't
        // exist.
        if (!isTime(time)) errors[`${path}.${edge}`] = time ? 'لا يوجد وقت كهذا' : 'مطلوب';
      }
      if (isWhole(segment) && !hasLength(segment)) {
        errors[`${path}.end`] = 'وقت النهاية يجب أن يكون بعد وقت البداية';
      }
    });
    // One usable period is enough: with 09:00-12:00 and 14:00-13:00 only the second end is
    // reported, not the status.
    if (!segments.some((segment) => isWhole(segment) && hasLength(segment))) {
      errors[`days[${dayIndex}].status`] = 'يجب تحديد فترة دوام واحدة على الأقل';
    }
  });
  return errors;
};

export const validateSchedulesForm = ({ subjects }: SchedulesFormValues): Errors =>
  Object.fromEntries(
    subjects.flatMap((subject, index) =>
      subject.followsClinic
        ? []
        : Object.entries(validateScheduleForm(subject)).map(([path, error]) => [
            `${subjectPrefix(index)}.${path}`,
            error,
          ]),
    ),
  );
