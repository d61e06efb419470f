/*
 * Shows a button that opens a drawer in which the calendar's filters are edited as a draft.
 * `toFormValues` fills the form from the current filters, and on submit `fromFormValues` turns it
 * into a patch for `onChange`. The external calendars below the fields are handed a callback of
 * their own instead of a form field. Whether the drawer is open is kept in the shared
 * `filtersDrawerOpen$`, not in the component, so other code can open it as well.
 */
import { useValue } from '@legendapp/state/react';
import ListFilter from 'lucide-react-native/icons/list-filter';
import { useForm } from 'react-final-form';
import { View } from 'react-native';
import { Button, ButtonIcon, type ButtonSize, ButtonText } from '#/components/Button';
import { FormButtons } from '#/components/forms/FormButtons';
import { changeValues } from '#/components/forms/fieldKit/changeValues';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useSubmitProps } from '#/components/forms/fieldKit/useSubmitProps';
import { useIsMobile, useIsTouch } from '#/components/viewport';
import { resolveUseLegacyAppointmentFilters, useLegacyAppointmentFilters$ } from '#/library/flags/featureFlags';
import { mergeClasses } from '#/utils/mergeClasses';
import { ExternalCalendarsSection } from '../externalCalendars/ExternalCalendarsSection';
import type { AppointmentFilters } from './calendarFilters';
import type { CalendarVisibility } from './calendarScopes';
import { FilterFields } from './FilterFields';
import { filtersDrawerOpen$ } from './filtersDrawer';
import { EMPTY_FORM, type FilterFormValues, fromFormValues, isDrawerFilterActive, toFormValues } from './filtersForm';

type Props = {
  values: AppointmentFilters;
  /**
   * Gets a patch and not the full filters: values that the drawer does not edit, such as
   * `ownCalendars`, are absent. The receiver must merge it into the current filters, or those
   * values are lost.
   */
  onChange: (patch: Partial<AppointmentFilters>) => void;
  calendarVisibility: CalendarVisibility;
  onCalendarVisibilityChange: (visibility: CalendarVisibility) => void;
  size?: ButtonSize;
  className?: string;
};

/**
 * These touch only the shared observable, so they can live outside the component, and
 * `FiltersFooter` can use `close` without getting it as a prop.
 */
const open = () => filtersDrawerOpen$.set(true);
const close = () => filtersDrawerOpen$.set(false);

/** The button that opens the filters drawer, which also has the filters without a pill. */
export function Filters({
  values,
  onChange,
  calendarVisibility,
  onCalendarVisibilityChange,
  size = 'sm',
  className,
}: Props) {
  const isOpen = useValue(filtersDrawerOpen$);
  const isMobile = useIsMobile();
  const isTouch = useIsTouch();
  const isOffered = resolveUseLegacyAppointmentFilters(useValue(useLegacyAppointmentFilters$));
  // Must stay below the hooks, whose number may not change when the flag does. With the flag off,
  // neither button nor drawer is rendered, even if the observable says open.
  if (!isOffered) return null;
  // The highlight of the button follows the applied `values`, not the draft, so it does not change
  // while someone is still choosing.
  return (
    <FormLayer
      title="تصفية"
      testID="appointment-filters"
      isAnchored
      isOpen={isOpen}
      onOpen={open}
      onClose={close}
      // Closing needs no confirmation: unapplied filters are quickly chosen again.
      canClose={() => true}
      className={mergeClasses('md:max-w-[500px]', !isTouch && 'web:md:mt-1')}
      trigger={(trigger) => (
        <Button
          {...trigger}
          size={size}
          variant="outline"
          action="secondary"
          aria-label="تصفية"
          testID="appointment-filters-button"
          className={mergeClasses(isDrawerFilterActive(values) && 'border-primary-300 bg-primary-100', className)}
        >
          <ButtonIcon as={ListFilter} />
          {!isMobile && <ButtonText>تصفية</ButtonText>}
        </Button>
      )}
      wrapperProps={{
        initialValues: toFormValues(values),
        // Edits reach the calendar only here, so closing the drawer without applying drops them.
        onSubmit: (form) => onChange(fromFormValues(form)),
      }}
      footer={<FiltersFooter />}
    >
      <FilterFields />
      <View className="mt-4 border-outline-200 border-t pt-3">
        <ExternalCalendarsSection
          calendarVisibility={calendarVisibility}
          onCalendarVisibilityChange={onCalendarVisibilityChange}
          isOpen={isOpen}
        />
      </View>
    </FormLayer>
  );
}

/**
 * Needs to be rendered inside the form, since `useForm` throws without one. Clearing puts
 * `EMPTY_FORM` into the draft and does not call `onChange`, so the calendar keeps its filters
 * until the form is submitted.
 */
function FiltersFooter() {
  const form = useForm<FilterFormValues>();
  return (
    <FormButtons
      save={
        <Button className="min-w-24" testID="appointment-filters-apply" {...useSubmitProps(close)}>
          <ButtonText>تطبيق</ButtonText>
        </Button>
      }
    >
      <Button
        variant="link"
        className="px-0"
        onPress={() => changeValues(form, EMPTY_FORM)}
        testID="appointment-filters-clear"
      >
        <ButtonText>إزالة التصفية</ButtonText>
      </Button>
    </FormButtons>
  );
}
