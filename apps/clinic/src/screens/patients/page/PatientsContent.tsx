/*
 * Puts a patient's page together, from the check of the clinic and the member's right down to the
 * header, the tabs and the forms. PatientsContent settles whom to look for, FoundPatient reads the
 * row and chooses between the page, the notice that nobody was found and the way back, and
 * PatientPage lays out the row. On a phone, details and actions go into the header that collapses
 * with the tabs; on a wider screen they stand above them. Reads ahead start at two points: those
 * of the page before FoundPatient suspends, those of the tabs after it is painted.
 */
import { useIsFocused, useRouter } from 'expo-router';
import { Suspense, useCallback, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { FabProvider } from '#/components/floating/FabProvider';
import { FabSlot } from '#/components/floating/FabSlot';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { TwoPanelLayoutHeader } from '#/components/panels/TwoPanelLayoutHeader';
import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { useCollapsingHeader } from '#/components/tabs/headerCollapse';
import { SwipeableTabContent } from '#/components/tabs/SwipeableTabContent';
import { useIsAtRest } from '#/components/useIsAtRest';
import { useIsPainted } from '#/components/useIsPainted';
import { useIsMobile } from '#/components/viewport';
import type { RowOf } from '#/library/data/LiveQuery';
import { useLiveSuspenseQuery, useQueryStarter } from '#/library/data/liveQueries';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { NewAppointmentForm } from '#/records/appointments/NewAppointmentForm';
import { NEW_APPOINTMENT } from '#/records/appointments/newAppointment';
import {
  BOOK_ON_CALENDAR,
  useBookOnCalendar,
  useIsBookOnCalendarUseful,
} from '#/records/appointments/patientAppointments/bookOnCalendar';
import { createBuildPatientAppointmentsQuery } from '#/records/appointments/patientAppointments/createBuildPatientAppointmentsQuery';
import { createBuildPatientDocumentsQuery } from '#/records/documents/createBuildPatientDocumentsQuery';
import { createBuildFilledFormsQuery } from '#/records/intakeForms/filled/createBuildFilledFormsQuery';
import { createBuildTemplatesQuery } from '#/records/intakeForms/templates/createBuildTemplatesQuery';
import { PatientPageFilterMemory } from '#/records/ledger/patientPage/PatientPageFilterMemory';
import { type PatientAction, usePatientActions } from '#/records/patients/actions/usePatientActions';
import { ArchivedPatientScopeView } from '#/records/patients/archive/ArchivedPatientScope';
import { createBuildPatientProfileForLayoutQuery } from '#/records/patients/createBuildPatientProfileForLayoutQuery';
import { decodePatientRow } from '#/records/patients/list/decodePatientRow';
import { usePatientId } from '#/records/patients/PatientIdProvider';
import { PatientQuickPaymentProvider } from '#/records/payments/PatientQuickPaymentProvider';
import { getFullName } from '#/utils/getFullName';
import { CollapsedPatientHeaderActions } from './CollapsedPatientHeaderActions';
import { PatientActionRow } from './PatientActionRow';
import { PatientDetails, PatientMarks } from './PatientDetails';
import { PatientNote } from './PatientNote';
import { PatientNotFound } from './PatientNotFound';
import { usePatientTreatmentsFilters } from './treatments/filters/usePatientTreatmentsFilters';
import { usePatientPageReader } from './usePatientPageReader';
import { useTabs } from './useTabs';

/**
 * The module exports the form by name, so it is handed on as `default` here; PatientMoneyReader
 * has a default export already.
 */
const PatientRecordFormLayer = lazyPart(async () => ({
  default: (await import('#/records/patients/form/PatientRecordFormLayer')).PatientRecordFormLayer,
}));

const PatientMoneyReader = lazyPart(() => import('./money/PatientMoneyReader'));

type Props = {
  /** Where the page stands in a panel: leads back to the panel's own list. */
  onBackToList?: () => void;
};

/** A patient's page. It suspends by itself, so that the list beside it stays on the screen. */
export function PatientsContent({ onBackToList }: Props) {
  const patientId = usePatientId();
  const { organizationId } = useNullableOrganization();
  // Without a clinic there is nothing to hold the patient against, so no query is built. Below
  // this line, `organizationId` is a string that isn't empty.
  if (!organizationId) return <PatientNotFound onBackToList={onBackToList} />;
  // The key remounts everything inside the boundary for another patient: neither an error, an open
  // form nor the memory in `wasFound` passes from one patient to the next.
  return (
    <ProtectedScreen ability={{ on: 'patients', action: 'view' }}>
      <ThemedSuspenseAndErrorBoundary key={patientId} variant={onBackToList && 'compact'}>
        <FoundPatient patientId={patientId} organizationId={organizationId} onBackToList={onBackToList} />
      </ThemedSuspenseAndErrorBoundary>
    </ProtectedScreen>
  );
}

type FoundProps = Props & { patientId: string; organizationId: string };

/** A patient of another clinic counts as not found: the member's rights are those in the selected clinic. */
function FoundPatient({ patientId, organizationId, onBackToList }: FoundProps) {
  const build = useMemo(
    () => createBuildPatientProfileForLayoutQuery(patientId, organizationId),
    [patientId, organizationId],
  );
  // Must stand before the query below, which suspends: the page's other reads then run beside that
  // of the patient and not after it. React throws away the state of a first render that suspends,
  // so the read may be started more than once before the page is mounted.
  const readPage = usePatientPageReader(usePatientTreatmentsFilters().filters);
  // Only at first: the pages of former patients stay mounted, and would each read theirs again after every change.
  useState(() => readPage(patientId));
  // The query has a limit of one, so `row` is the patient, or undefined where the clinic has no
  // such patient.
  const {
    data: [row],
  } = useLiveSuspenseQuery(build, 'patient:page');
  // Tells a patient who vanished from one who was never there. An address with an unknown id has
  // no row from the start and gets the notice; a row that was there and is gone leads back to the
  // list. The key of the boundary doesn't name the clinic, so this memory outlives the choice of
  // another one.
  const wasFound = useRef(false);
  if (row) wasFound.current = true;
  if (!row) {
    return wasFound.current ? (
      <LeaveGonePatient onLeave={onBackToList} />
    ) : (
      <PatientNotFound onBackToList={onBackToList} />
    );
  }
  return (
    <ArchivedPatientScopeView isArchived={row.archived_at !== null}>
      <PatientPageFilterMemory patientId={patientId} />
      <FabProvider>
        <PatientPage row={row} organizationId={organizationId} onBackToList={onBackToList} />
      </FabProvider>
    </ArchivedPatientScopeView>
  );
}

/**
 * Leads back to the list when the patient was deleted or another clinic was chosen: a phone's tab stays on its last
 * page.
 */
function LeaveGonePatient({ onLeave }: { onLeave?: () => void }) {
  const router = useRouter();
  const isFocused = useIsFocused();
  // An effect event calls the latest callback without being a dependency, so a parent that passes
  // a new function with each render doesn't make the effect run again.
  const leave = useEffectEvent(onLeave ?? (() => router.dismissTo('/patients')));
  // A page in the background has to wait, since going back from there would move the screen that
  // the member is looking at. The effect runs again when the page gets the focus, and leaves then.
  useEffect(() => {
    if (isFocused) leave();
  }, [isFocused]);
  return null;
}

type PageProps = Props & { row: RowOf<typeof createBuildPatientProfileForLayoutQuery>; organizationId: string };

/**
 * The row of buttons gets the whole list of actions, whereas the collapsed header of a phone picks
 * single ones from it by type. Both therefore open the same two layers, which this component owns.
 */
function PatientPage({ row, organizationId, onBackToList }: PageProps) {
  const isMobile = useIsMobile();
  // Decoded once for each row, so that `patient` keeps its identity between renders and the marks
  // below, which depend on it, can stay as they are.
  const patient = useMemo(() => decodePatientRow(row), [row]);
  const form = useLazyLayer();
  const appointment = useLazyLayer();
  const { actions: ownActions } = usePatientActions(patient, {
    onEdit: form.open,
    maxActionsPerType: 1,
    isCompact: true,
  });
  const actions = useMemo(
    (): PatientAction[] => [
      { ...NEW_APPOINTMENT, id: 'schedule', type: 'schedule', onPress: appointment.open },
      ...ownActions,
    ],
    [ownActions, appointment.open],
  );
  const book = useBookOnCalendar();
  const isCalendarElsewhere = useIsBookOnCalendarUseful();
  // Has the same type as the new appointment, so it is passed beside the list and not in it: a
  // search for `schedule` stops at the new appointment and would never reach this one.
  const calendarAction = useMemo(
    (): PatientAction | undefined =>
      isCalendarElsewhere
        ? { ...BOOK_ON_CALENDAR, id: 'calendar', type: 'schedule', onPress: () => book({ patientId: row.id }) }
        : undefined,
    [isCalendarElsewhere, book, row.id],
  );
  const tabs = useTabs();

  // One state for two places: the tabs get it together with the collapsible header, and the
  // actions in the title bar get it as props.
  const collapse = useCollapsingHeader();
  const isArchived = patient.archived_at !== null;
  const collapsedActions = useCallback(() => {
    // Takes the first action of a fitting type, or undefined if the list has none. The new
    // appointment leads the list, so it wins over another action of the type `schedule`. Archiving
    // and its opposite share one place in the header.
    const find = (...types: string[]) => actions.find(({ type }) => types.includes(type));
    return (
      // The scope stands here again, since a panel renders the header outside of the page.
      <ArchivedPatientScopeView isArchived={isArchived}>
        <CollapsedPatientHeaderActions
          {...collapse}
          phoneAction={find('phone')}
          whatsappAction={find('whatsapp')}
          scheduleAction={find('schedule')}
          calendarAction={calendarAction}
          editAction={find('edit')}
          archiveAction={find('archive', 'unarchive')}
        />
      </ArchivedPatientScopeView>
    );
  }, [actions, calendarAction, collapse, isArchived]);

  const marks = useMemo(() => (isMobile ? null : <PatientMarks patient={patient} />), [isMobile, patient]);
  const header = (
    <TwoPanelLayoutHeader
      title={getFullName(patient)}
      titleTextComponent={SensitiveText}
      afterTitle={marks}
      headerRight={isMobile ? collapsedActions : undefined}
      back={{ href: '/patients', onBack: onBackToList }}
      alwaysShowBack={onBackToList !== undefined}
    />
  );
  // Trimmed first, so that a note of nothing but spaces counts as empty and takes no room under
  // the details.
  const note = patient.note?.trim();
  const details = <PatientDetails patient={patient} isWhole={isMobile} />;
  // On a wide screen the buttons stand beside the details as long as these keep their 20rem
  // (`basis-80`); with less room they wrap below.
  const actionRow = <PatientActionRow actions={actions} calendarAction={calendarAction} />;
  // False on a wide screen, where the same two elements are placed above the tabs instead. Each of
  // them is thus mounted once, whichever layout is chosen.
  const collapsible = isMobile && (
    <>
      {details}
      {actionRow}
    </>
  );
  // The form has a Suspense of its own with an empty fallback: while its module loads, the page
  // stays visible, whereas the boundary around FoundPatient would replace all of it.
  return (
    <View className="flex-1 bg-background-0">
      {isMobile ? (
        header
      ) : (
        <>
          <View className="flex-row flex-wrap items-start">
            <View className="min-w-0 shrink grow basis-80">
              {header}
              {details}
            </View>
            {actionRow}
          </View>
          {/* Not beside the buttons, which would leave it less room on a wide screen than on a narrow one. */}
          {note && (
            <View className="px-edge pb-2">
              <PatientNote note={note} />
            </View>
          )}
        </>
      )}
      <PatientQuickPaymentProvider patientId={patient.id} organizationId={organizationId}>
        <SwipeableTabContent
          tabs={tabs}
          entityId={patient.id}
          testIdPrefix="patient-tab-"
          collapse={collapse}
          renderCollapsibleHeader={() => collapsible}
        />
      </PatientQuickPaymentProvider>
      <Suspense fallback={null}>
        {form.isWanted && <PatientRecordFormLayer isOpen={form.isOpen} onClose={form.close} initialValues={patient} />}
      </Suspense>
      <NewAppointmentForm
        layer={appointment}
        initialValues={{ patient_profile_id: patient.id }}
        readOnlyFields={{ patient_profile_id: 'hidden' }}
      />
      <FabSlot />
      <TabsReader patientId={patient.id} organizationId={organizationId} />
    </View>
  );
}

/** Renders nothing: prefetches what most visits open next, once the page itself is painted. */
function TabsReader({ patientId, organizationId }: { patientId: string; organizationId: string }) {
  const isPainted = useIsPainted();
  const isAtRest = useIsAtRest();
  const startQuery = useQueryStarter();
  // Appointments go first, as soon as the page is painted; starting them earlier would make them
  // compete with what the page itself still has to read and draw.
  useEffect(() => {
    if (isPainted) startQuery(createBuildPatientAppointmentsQuery(patientId), 'patient:appointments');
  }, [isPainted, startQuery, patientId]);
  // These wait longer: the rows of documents hold their thumbnails, and hundreds of them take a while to read.
  useEffect(() => {
    if (!isAtRest) return;
    startQuery(createBuildFilledFormsQuery(organizationId, patientId), 'patient:filled-forms');
    startQuery(createBuildTemplatesQuery(organizationId), 'patient:form-templates');
    startQuery(createBuildPatientDocumentsQuery(patientId), 'patient:documents');
  }, [isAtRest, startQuery, patientId, organizationId]);
  // The query for the money depends on filters and on the viewer, which come from hooks, so a
  // component starts it instead of the effect above. Its module isn't asked for before the page is
  // at rest, and the Suspense keeps that load from hiding the page.
  return <Suspense fallback={null}>{isAtRest && <PatientMoneyReader />}</Suspense>;
}
