import { type Href, useRouter } from 'expo-router';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import { type ReactNode, Suspense, useCallback, useMemo } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '../../../components/Button';
import { LabelChip } from '../../../components/LabelChip';
import { lazyPart } from '../../../components/lazyPart';
import { ScreenHeader } from '../../../components/ScreenHeader';
import { useCollapsingHeader } from '../../../components/tabs/headerCollapse';
import { SwipeableTabContent } from '../../../components/tabs/SwipeableTabContent';
import { useIsAtLeast, useIsMobile } from '../../../components/viewport';
import { useAbilityChecker } from '../../../library/permissions/abilityChecker';
import { useOrganization } from '../../../library/user/organizationContext';
import { PatientPageFilterMemory } from '../../../records/ledger/patientPage/PatientPageFilterMemory';
import { PatientIdProvider } from '../../../records/patients/PatientIdProvider';
import { ImpliedContextProvider } from '../../../records/treatments/impliedContext';
import { toTreatmentRecord } from '../../../records/treatments/list/patientTreatmentRow';
import { TreatmentStatusPicker } from '../../../records/treatments/status/TreatmentStatusPicker';
import { getTreatmentStatus } from '../../../records/treatments/status/treatmentStatus';
import { useChangeTreatmentStatus } from '../../../records/treatments/status/useChangeTreatmentStatus';
import { useCanEditTreatment } from '../../../records/treatments/treatmentAbilities';
import { getFullName } from '../../../utils/getFullName';
import { CollapsedTreatmentHeaderActions } from './CollapsedTreatmentHeaderActions';
import { type PageTreatment, PageTreatmentProvider, useReadTreatment } from './pageTreatment';
import { TreatmentActionHandlesProvider, useTreatmentActionHandles } from './TreatmentActionHandles';
import { TreatmentFacts } from './TreatmentFacts';
import { TreatmentFigures } from './TreatmentFigures';
import { TreatmentHeaderActions } from './TreatmentHeaderActions';
import { TreatmentNotFound } from './TreatmentNotFound';
import { useTreatmentActions } from './useTreatmentActions';
import { useTreatmentTabs } from './useTreatmentTabs';

const TreatmentRecordFormLayer = lazyPart(async () => ({
  default: (await import('../../../records/treatments/form/TreatmentRecordFormLayer')).TreatmentRecordFormLayer,
}));
const TreatmentLabWorkRecordForm = lazyPart(async () => ({
  default: (await import('../../../records/labs/TreatmentLabWorkRecordForm')).TreatmentLabWorkRecordForm,
}));

export type TreatmentPageProps = {
  treatmentId: string;
  /** The address of the page; those of its tabs begin with it. */
  basePath: string;
  back: { title: string; href: string };
  /** Where the page stands in a panel, which has no address. */
  onBackToPatient?: () => void;
};

export function TreatmentContent({ treatmentId, basePath, back, onBackToPatient }: TreatmentPageProps) {
  const router = useRouter();
  const { organizationId } = useOrganization();
  const treatment = useReadTreatment(treatmentId, organizationId);
  const goBack = onBackToPatient ?? (() => router.dismissTo(back.href as Href));
  if (!treatment) return <TreatmentNotFound onBack={goBack} />;
  const patientId = treatment.patient_profile_id ?? '';
  return (
    <PatientIdProvider patientId={patientId}>
      <ImpliedContextProvider treatmentId={treatmentId}>
        <PageTreatmentProvider value={treatment}>
          <TreatmentActionHandlesProvider>
            <PatientPageFilterMemory patientId={patientId} treatmentId={treatmentId} />
            <TreatmentPage treatment={treatment} basePath={basePath} backTitle={back.title} onBack={goBack} />
            <ActionLayers treatment={treatment} patientId={patientId} />
          </TreatmentActionHandlesProvider>
        </PageTreatmentProvider>
      </ImpliedContextProvider>
    </PatientIdProvider>
  );
}

type PageProps = { treatment: PageTreatment; basePath: string; backTitle: string; onBack: () => void };

function TreatmentPage({ treatment, basePath, backTitle, onBack }: PageProps) {
  const isMobile = useIsMobile();
  const hasColumns = useIsAtLeast('xl');
  const tabs = useTreatmentTabs(basePath);
  const collapse = useCollapsingHeader();
  const checker = useAbilityChecker();
  const actions = useTreatmentActions({
    patientId: treatment.patient_profile_id,
    isOwnTreatment: treatment.isOwn,
    canGoToPatient: !basePath.startsWith('/patients/'),
  });
  const patientName = getFullName({
    first_name: treatment.patient_first_name,
    last_name: treatment.patient_last_name,
  });

  const marks = useMemo(() => <TreatmentMarks treatment={treatment} />, [treatment]);
  // Drawn in the bar of a panel, it knows nothing of what may be done with this patient.
  const allowed = useMemo(() => actions.filter(({ ability }) => checker?.can(ability)), [actions, checker]);
  const drawActions = useCallback(
    (): ReactNode =>
      hasColumns ? (
        <TreatmentHeaderActions actions={actions} />
      ) : (
        <CollapsedTreatmentHeaderActions actions={allowed} collapse={collapse} />
      ),
    [hasColumns, actions, allowed, collapse],
  );

  return (
    <View className="flex-1 bg-background-0">
      {!isMobile && (
        <Button
          variant="link"
          size="xs"
          testID="treatment-back"
          onPress={onBack}
          className="-mb-2 mt-1 min-h-6 self-start px-4"
        >
          <ButtonIcon as={ChevronRight} />
          <ButtonText>{backTitle}</ButtonText>
        </Button>
      )}
      <ScreenHeader
        title={treatment.treatment_type_name || 'معالجة بدون اسم'}
        subtitle={hasColumns ? undefined : patientName}
        afterTitle={hasColumns && marks}
        headerRight={drawActions}
        onBack={isMobile ? onBack : null}
      />
      <SwipeableTabContent
        tabs={tabs}
        entityId={treatment.id}
        defaultTabKey={tabs[0]?.key}
        testIdPrefix="treatment-tab-"
        collapse={collapse}
        renderCollapsibleHeader={() =>
          hasColumns ? (
            <View className="flex-row items-end justify-between gap-6 px-4 pb-2">
              <View className="min-w-0 shrink">
                <TreatmentFacts treatment={treatment} patientName={patientName} />
              </View>
              <TreatmentFigures treatment={treatment} />
            </View>
          ) : (
            <View className="gap-4 pt-1 pb-2">
              <View className="gap-4 px-4">
                {marks}
                <TreatmentFacts treatment={treatment} />
                <TreatmentFigures treatment={treatment} />
              </View>
              <TreatmentHeaderActions actions={actions} className="px-4" />
            </View>
          )
        }
      />
    </View>
  );
}

/** How far a treatment is, and the clinic's own words for it. */
function TreatmentMarks({ treatment }: { treatment: PageTreatment }) {
  const changeStatus = useChangeTreatmentStatus();
  const canEdit = useCanEditTreatment();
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

/** Opened from the row of actions, from the bar and from the tabs. */
function ActionLayers({ treatment, patientId }: { treatment: PageTreatment; patientId: string }) {
  const { edit, labWork, editedLabWork } = useTreatmentActionHandles();
  const record = useMemo(() => toTreatmentRecord(treatment), [treatment]);
  return (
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
          treatmentId={treatment.id}
          isOwnTreatment={treatment.isOwn}
          toothCount={treatment.tooth_ids.length}
          editingRow={editedLabWork}
          isOpen={labWork.isOpen}
          onClose={labWork.close}
        />
      )}
    </Suspense>
  );
}
