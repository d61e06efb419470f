/*
 * Builds the page of one treatment, from the check of rights down to its forms. `TreatmentContent`
 * settles the way back, the clinic and the permission; `FoundTreatment` reads the record and sets
 * up the providers; `TreatmentPage` draws the header and tabs. `ActionLayers` stands beside the
 * page and renders the forms, which the page opens through the shared action handles. The page
 * appears both as a route and in a panel, and differs there in how it is left.
 */
import { type Href, useNavigation, useRouter } from 'expo-router';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import { Suspense, useCallback, useMemo, useRef } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { FabProvider } from '#/components/floating/FabProvider';
import { FabSlot } from '#/components/floating/FabSlot';
import { LabelChip } from '#/components/LabelChip';
import { lazyPart } from '#/components/lazyPart';
import { isOnTop } from '#/components/panels/TwoPanelLayoutHeader';
import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import { RefusedOnce, RefusedOnceNotice } from '#/components/permissions/refusedOnce';
import { ScreenHeader } from '#/components/ScreenHeader';
import { useCollapsingHeader } from '#/components/tabs/headerCollapse';
import { SwipeableTabContent } from '#/components/tabs/SwipeableTabContent';
import { useIsMobile } from '#/components/viewport';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { NewAppointmentForm } from '#/records/appointments/NewAppointmentForm';
import { useAssignableAppointmentDoctor } from '#/records/appointments/patientAppointments/useAssignableAppointmentDoctor';
import { PatientPageFilterMemory } from '#/records/ledger/patientPage/PatientPageFilterMemory';
import { ArchivedPatientScope } from '#/records/patients/archive/ArchivedPatientScope';
import { PatientIdProvider } from '#/records/patients/PatientIdProvider';
import { PatientQuickPaymentProvider } from '#/records/payments/PatientQuickPaymentProvider';
import { useSettleCreditLink } from '#/records/payments/useSettleCreditLink';
import { ImpliedContextProvider } from '#/records/treatments/impliedContext';
import { toTreatmentRecord } from '#/records/treatments/list/patientTreatmentRow';
import { TreatmentStatusPicker } from '#/records/treatments/status/TreatmentStatusPicker';
import { getTreatmentStatus } from '#/records/treatments/status/treatmentStatus';
import { useChangeTreatmentStatus } from '#/records/treatments/status/useChangeTreatmentStatus';
import { useCanEditTreatment } from '#/records/treatments/treatmentAbilities';
import { getFullName } from '#/utils/getFullName';
import { CollapsedTreatmentHeaderActions } from './CollapsedTreatmentHeaderActions';
import { type PageTreatment, PageTreatmentProvider, useReadTreatment } from './pageTreatment';
import { TreatmentActionHandlesProvider, useTreatmentActionHandles } from './TreatmentActionHandles';
import { TreatmentFacts } from './TreatmentFacts';
import { TreatmentFigures } from './TreatmentFigures';
import { TreatmentHeaderActions } from './TreatmentHeaderActions';
import { TreatmentNotFound } from './TreatmentNotFound';
import { useTreatmentActions } from './useTreatmentActions';
import { useTreatmentTabs } from './useTreatmentTabs';

/**
 * The three forms are imported only when they are first rendered, so the page itself loads without
 * them. Their modules export by name, so the component is passed on as `default`.
 */
const TreatmentRecordFormLayer = lazyPart(async () => ({
  default: (await import('#/records/treatments/form/TreatmentRecordFormLayer')).TreatmentRecordFormLayer,
}));
const TreatmentPaymentLayer = lazyPart(async () => ({
  default: (await import('#/records/payments/payment/TreatmentPaymentLayer')).TreatmentPaymentLayer,
}));
const TreatmentLabWorkRecordForm = lazyPart(async () => ({
  default: (await import('#/records/labs/TreatmentLabWorkRecordForm')).TreatmentLabWorkRecordForm,
}));

export type TreatmentPageProps = {
  treatmentId: string;
  /** The address of the page; those of its tabs begin with it. */
  basePath: string;
  /**
   * `title` labels the back button of the wide layout. `href` is the fallback for when there is no
   * screen beneath to return to, such as after opening the address directly.
   */
  back: { title: string; href: string };
  /** Given where the page stands in a panel, which has no address. */
  onBackToPatient?: () => void;
};

/** A treatment's page. It suspends by itself, so that what stands beside it stays on the screen. */
export function TreatmentContent({ treatmentId, basePath, back, onBackToPatient }: TreatmentPageProps) {
  const router = useRouter();
  const navigation = useNavigation();
  const { organizationId } = useNullableOrganization();
  // Going back, rather than to the list's bare address, keeps the filters of the list beneath.
  const leave = () => (isOnTop(navigation) ? navigation.goBack() : router.dismissTo(back.href as Href));
  // In a panel the caller decides what going back means, and the navigation of the surrounding
  // page is left alone.
  const goBack = onBackToPatient ?? leave;
  // The treatment is read within a clinic, so without a selected one there is nothing to look up.
  if (!organizationId) return <TreatmentNotFound onBack={goBack} />;
  // The permission is checked outermost, so the record isn't read for a member who lacks it. The
  // key gives each treatment its own boundary: switching to another one drops an error of the
  // last, and also resets the state below, such as the mark of a deletion.
  return (
    <ProtectedScreen ability={{ on: 'treatments', action: 'read_any' }}>
      <ThemedSuspenseAndErrorBoundary key={treatmentId} variant={onBackToPatient && 'compact'}>
        <ArchivedPatientScope treatmentId={treatmentId}>
          <FoundTreatment
            treatmentId={treatmentId}
            organizationId={organizationId}
            basePath={basePath}
            backTitle={back.title}
            onBack={goBack}
          />
        </ArchivedPatientScope>
      </ThemedSuspenseAndErrorBoundary>
    </ProtectedScreen>
  );
}

/**
 * The page's own props without the record, which is read here from the two ids.
 */
type FoundProps = Omit<PageProps, 'treatment'> & { treatmentId: string; organizationId: string };

/** A treatment of another clinic counts as not found: the member's rights are those in the selected clinic. */
function FoundTreatment({ treatmentId, organizationId, ...page }: FoundProps) {
  const treatment = useReadTreatment(treatmentId, organizationId);
  // A ref and not state, since setting it needs no render of its own; it is only looked at once
  // the record is gone.
  const isDeletedHere = useRef(false);
  // After a deletion here, the page is already being left: it doesn't say that the treatment is missing.
  if (!treatment) return isDeletedHere.current ? null : <TreatmentNotFound onBack={page.onBack} />;
  // Handed down as `onDeleted`, so it runs for deletions that were started from this page, and not
  // when the record disappears for another reason.
  const leaveDeleted = () => {
    // Must be set before leaving, or a render in between could show the notice of a missing
    // treatment.
    isDeletedHere.current = true;
    page.onBack();
  };
  // A treatment without a patient passes an empty id to the providers and forms below.
  const patientId = treatment.patient_profile_id ?? '';
  // The order matters. The action handles use the guarded payment, so they stand inside
  // `PatientQuickPaymentProvider`. `ActionLayers` needs the handles but not the floating button or
  // the notice of refusal, so it stands beside those wrappers and not within them. `FabProvider`
  // and `RefusedOnce` enclose the page because it renders `FabSlot` and `RefusedOnceNotice`.
  return (
    <PatientIdProvider patientId={patientId}>
      <ImpliedContextProvider treatmentId={treatmentId}>
        <PageTreatmentProvider value={treatment}>
          <PatientQuickPaymentProvider patientId={patientId} organizationId={organizationId}>
            <TreatmentActionHandlesProvider treatment={treatment} onDeleted={leaveDeleted}>
              <PatientPageFilterMemory patientId={patientId} treatmentId={treatmentId} />
              <FabProvider>
                <RefusedOnce>
                  <TreatmentPage treatment={treatment} {...page} />
                </RefusedOnce>
              </FabProvider>
              <ActionLayers treatment={treatment} patientId={patientId} />
            </TreatmentActionHandlesProvider>
          </PatientQuickPaymentProvider>
        </PageTreatmentProvider>
      </ImpliedContextProvider>
    </PatientIdProvider>
  );
}

type PageProps = { treatment: PageTreatment; basePath: string; backTitle: string; onBack: () => void };

function TreatmentPage({ treatment, basePath, backTitle, onBack }: PageProps) {
  const isMobile = useIsMobile();
  const tabs = useTreatmentTabs(basePath);
  // Shared by the tabs, which report their scrolling through it, and by the short row of actions
  // in the bar, which follows it.
  const collapse = useCollapsingHeader();
  const checker = useAbilityChecker();
  useSettleCreditLink();
  // Within a patient's address the patient is already at hand: `/patients/p1/treatments/t1` gives
  // false, and `/treatments/t1` gives true.
  const actions = useTreatmentActions({ treatment, canGoToPatient: !basePath.startsWith('/patients/') });
  const patientName = getFullName({
    first_name: treatment.patient_first_name,
    last_name: treatment.patient_last_name,
  });

  // Checked here: in a panel the bar is rendered outside of the page, and so outside of `ArchivedPatientScope`.
  const allowed = useMemo(() => actions.filter(({ ability }) => checker?.can(ability)), [actions, checker]);
  // Used only by the mobile header. It stays the same function until the allowed actions or the
  // collapse state change. While there is no ability checker, `allowed` is empty and the bar shows
  // no actions.
  const collapsedActions = useCallback(
    () => <CollapsedTreatmentHeaderActions actions={allowed} {...collapse} />,
    [allowed, collapse],
  );
  // Stands after the title on wide screens and in the scrolling header on mobile; memoised, so the
  // header gets the same element until the treatment changes.
  const marks = useMemo(() => <TreatmentMarks treatment={treatment} />, [treatment]);
  // `||` and not `??`, so that an empty name gets the placeholder too.
  const title = treatment.treatment_type_name || 'معالجة بدون اسم';
  const figures = <TreatmentFigures treatment={treatment} />;
  // Takes all of `actions`, whereas the bar takes only `allowed`: the row is rendered inside the
  // page, where the scope of an archived patient reaches it.
  const actionRow = <TreatmentHeaderActions actions={actions} />;

  // On wide screens the whole header stands above the tabs and stays in place. On mobile only the
  // title bar does, and the marks, facts, figures and actions scroll away as the collapsible
  // header of the tabs. The facts get the patient's name only on wide screens, since the mobile
  // bar already shows it as its subtitle. `RefusedOnceNotice` is rendered in one of the two
  // places, never in both.
  return (
    <View className="flex-1 bg-background-0">
      {isMobile ? (
        <ScreenHeader title={title} subtitle={patientName} headerRight={collapsedActions} onBack={onBack} />
      ) : (
        <>
          <Button
            variant="link"
            size="xs"
            testID="treatment-back"
            onPress={onBack}
            className="-mb-2 mt-1 min-h-6 self-start px-edge"
          >
            <ButtonIcon as={ChevronRight} />
            <ButtonText>{backTitle}</ButtonText>
          </Button>
          <View className="flex-row flex-wrap items-start pb-2">
            <View className="min-w-0 shrink grow basis-96">
              <ScreenHeader title={title} afterTitle={marks} onBack={null} />
              <View className="px-edge">
                <TreatmentFacts treatment={treatment} patientName={patientName} />
              </View>
            </View>
            <View className="max-w-full items-end">
              <View className="min-h-14 max-w-full justify-center">{actionRow}</View>
              <View className="px-edge">{figures}</View>
            </View>
          </View>
          <RefusedOnceNotice />
        </>
      )}
      <SwipeableTabContent
        tabs={tabs}
        entityId={treatment.id}
        defaultTabKey={tabs[0]?.key}
        testIdPrefix="treatment-tab-"
        collapse={collapse}
        renderCollapsibleHeader={() =>
          isMobile && (
            <View className="gap-4 pt-1 pb-2">
              <View className="gap-4 px-edge">
                {marks}
                <TreatmentFacts treatment={treatment} />
                {figures}
              </View>
              {actionRow}
              <RefusedOnceNotice />
            </View>
          )
        }
      />
      <FabSlot />
    </View>
  );
}

/** A treatment's status and labels. */
function TreatmentMarks({ treatment }: { treatment: PageTreatment }) {
  const changeStatus = useChangeTreatmentStatus();
  // The right depends on who the treatment is assigned to, so the check takes that member's id and
  // isn't a plain yes or no.
  const canEdit = useCanEditTreatment();
  // The status is derived from the record on each render and not kept here, so a change shows once
  // the record itself has changed. Labels without a text are skipped.
  return (
    <View className="max-w-96 flex-row flex-wrap gap-2">
      <TreatmentStatusPicker
        status={getTreatmentStatus(treatment)}
        readOnly={!canEdit(treatment.assigned_organization_member_id)}
        onStatusChange={(status) => void changeStatus(treatment, status)}
      />
      {treatment.labels.map((label) => label.label && <LabelChip key={label.id} label={label} />)}
    </View>
  );
}

/** The forms that are opened from the row of actions, from the bar and from the tabs. */
function ActionLayers({ treatment, patientId }: { treatment: PageTreatment; patientId: string }) {
  // Reads the same layers that the buttons open, so this must be rendered below
  // `TreatmentActionHandlesProvider`, or the hook throws.
  const { edit, labWork, editedLabWork, appointment, payment } = useTreatmentActionHandles();
  // The treatment's doctor is only a proposal to this hook; what it returns is filled into a new
  // appointment.
  const doctorId = useAssignableAppointmentDoctor(treatment.assigned_organization_member_id);
  // Keeps its identity while the treatment does, so that a render for another reason doesn't hand
  // new initial values to a form being edited.
  const record = useMemo(() => toTreatmentRecord(treatment), [treatment]);
  // `isWanted` decides whether a form is rendered, and so whether its code is loaded, while
  // `isOpen` tells it whether to show. The forms have their own `Suspense` with an empty fallback:
  // without it, loading one would suspend up to the boundary of the page and replace what the
  // member is looking at. The appointment form isn't loaded lazily here and takes its whole layer.
  // Its patient and treatment are filled in and hidden, because the page has already settled them.
  return (
    <>
      <Suspense fallback={null}>
        {edit.isWanted && (
          <TreatmentRecordFormLayer
            patientId={patientId}
            isOpen={edit.isOpen}
            onClose={edit.close}
            initialValues={record}
          />
        )}
        {labWork.isWanted && (
          <TreatmentLabWorkRecordForm
            patientId={patientId}
            treatmentId={treatment.id}
            service={treatment.treatment_type_name}
            isOwnTreatment={treatment.isOwn}
            toothCount={treatment.tooth_ids.length}
            editingRow={editedLabWork}
            isOpen={labWork.isOpen}
            onClose={labWork.close}
          />
        )}
        {payment.isWanted && (
          <TreatmentPaymentLayer
            patientId={patientId}
            treatmentId={treatment.id}
            service={treatment.treatment_type_name}
            currency={treatment.currency}
            isOpen={payment.isOpen}
            onClose={payment.close}
          />
        )}
      </Suspense>
      <NewAppointmentForm
        layer={appointment}
        initialValues={{
          patient_profile_id: patientId,
          treatment_id: treatment.id,
          assigned_organization_member_id: doctorId,
        }}
        readOnlyFields={{ patient_profile_id: 'hidden', treatment_id: 'hidden' }}
      />
    </>
  );
}
