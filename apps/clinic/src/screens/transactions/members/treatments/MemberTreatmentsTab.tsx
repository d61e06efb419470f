import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import { useCallback } from 'react';
import { NoRows } from '../../../../components/lists/NoRows';
import { PageList } from '../../../../components/lists/PageList';
import { useKeptState } from '../../../../components/lists/useKeptState';
import { NonIdealState, stateIcon } from '../../../../components/NonIdealState';
import { useSystem, useSystemStatus } from '../../../../library/data/liveQueries';
import { fetchAllDatabaseListRows } from '../../../../library/export/fetchAllRows';
import { clearKeys } from '../../../../library/lists/selections';
import { useListSearchTracking } from '../../../../library/lists/usage/useListSearchTracking';
import { useLocale } from '../../../../library/locale/LocaleProvider';
import { useChangeTreatmentStatus } from '../../../../records/treatments/status/useChangeTreatmentStatus';
import { useCanEditTreatment } from '../../../../records/treatments/treatmentAbilities';
import { AccountExportButton } from '../../accounts/AccountExportButton';
import { AccountToolbar } from '../../accounts/AccountToolbar';
import { NoAccess } from '../../accounts/NoAccess';
import { AccountTableHead } from '../../accounts/table/AccountTableHead';
import { hasTabFilters, TREATMENTS_TAB_FILTER_KEYS } from '../memberPage';
import { MemberTabPills } from '../pills/MemberTabPills';
import { useMemberPage } from '../useMemberPage';
import type { MemberTreatmentRow } from './createBuildMemberTreatmentsQuery';
import { MemberOverpaidAlert } from './MemberOverpaidAlert';
import { MemberTreatmentItem } from './MemberTreatmentItem';
import { memberTreatmentsExportConfig, memberTreatmentsExportFilters } from './memberTreatmentsExport';
import { useAdvance } from './useAdvance';
import { useMemberTreatments } from './useMemberTreatments';

const COLUMNS = [
  'المعالجة والمريض',
  'تاريخ البدء',
  'الحالة',
  'مبلغ المعالجة',
  'حصة الطبيب',
  'المدفوع للطبيب',
  'المتبقي',
];
/** The list's name in usage events. */
const MEMBER_TREATMENTS_LIST = 'member_treatments';
const NO_ROWS: readonly never[] = [];
const treatmentIcon = stateIcon(ClipboardList);
const keyOf = ({ id }: MemberTreatmentRow) => id;

/** What a member earned by each treatment, and what is left of that. */
export const MemberTreatmentsTab = () => (useMemberPage().canSeeOverview ? <Treatments /> : <NoAccess />);

function Treatments() {
  const { memberId, isViewingSelf, state, setState, completelyEmptyTabs, canPayMember, openPayout } = useMemberPage();
  const { locale } = useLocale();
  const system = useSystem();
  const placeKey = `${MEMBER_TREATMENTS_LIST}:${memberId}`;
  const [searchText, setSearchText] = useKeptState(`${placeKey}:search`, '');
  const { rows: read, options, buildQuery, searchTerm, ...list } = useMemberTreatments(searchText);
  // What was paid comes after the treatments: meanwhile too much would seem to be owed.
  const { isFirstSyncCompleted: isSynced } = useSystemStatus();
  const rows = isSynced ? read : NO_ROWS;
  const { trackResultOpened } = useListSearchTracking(MEMBER_TREATMENTS_LIST, searchText);
  const { includeUnrealized } = options;
  const canEdit = useCanEditTreatment()(memberId);
  const changeStatus = useChangeTreatmentStatus();
  const { payAhead, layer } = useAdvance();
  const renderItem = useCallback(
    ({ item, index }: { item: MemberTreatmentRow; index: number }) => (
      <MemberTreatmentItem
        treatment={item}
        index={index}
        searchTerm={searchTerm}
        includeUnrealized={includeUnrealized}
        onOpen={trackResultOpened}
        // Nothing of an archived patient changes.
        onStatusChange={canEdit && !item.patient_archived_at ? changeStatus : undefined}
        onPay={canPayMember ? openPayout : undefined}
        onPayAhead={canPayMember ? payAhead : undefined}
      />
    ),
    [searchTerm, includeUnrealized, trackResultOpened, canEdit, changeStatus, canPayMember, openPayout, payAhead],
  );
  return (
    <>
      <PageList
        rows={rows}
        keyOf={keyOf}
        renderItem={renderItem}
        estimatedItemSize={56}
        placeKey={placeKey}
        listKey={list.listKey}
        onEndReached={list.fetchNextPage}
        ListHeaderComponent={
          <>
            <AccountToolbar
              search={{
                value: searchText,
                onChangeText: setSearchText,
                label: 'بحث في المعالجات',
                isDisabled: completelyEmptyTabs.treatments,
                testID: 'member-treatments-search',
              }}
              pills={<MemberTabPills tab="treatments" />}
              exportButton={
                <AccountExportButton
                  config={memberTreatmentsExportConfig(locale)}
                  filters={memberTreatmentsExportFilters(state, searchText)}
                  fetchRows={(signal) => fetchAllDatabaseListRows({ ...system, buildQuery, signal })}
                  isEmpty={rows.length === 0}
                />
              }
            />
            {isSynced && (
              <MemberOverpaidAlert
                {...options}
                isViewingSelf={isViewingSelf}
                onShowOverpaid={() => setState({ tPay: ['overpaid'] })}
              />
            )}
            {rows.length > 0 && <AccountTableHead columns={COLUMNS} />}
          </>
        }
        ListEmptyComponent={
          <NoRows
            variant="compact"
            name="المعالجات"
            icon={treatmentIcon}
            isLoading={list.isLoading}
            error={list.error}
            onRetry={list.reload}
            isSynced={isSynced}
            isFiltered={searchText !== '' || hasTabFilters(state, 'treatments')}
            onClearFilters={() => {
              setSearchText('');
              setState(clearKeys(TREATMENTS_TAB_FILTER_KEYS));
            }}
            clearTestID="member-treatments-clear-filters"
          >
            <NonIdealState
              variant="compact"
              icon={treatmentIcon}
              title="لا معالجات بعد"
              subtitle="تظهر هنا المعالجات التي يتولّاها الطبيب، وحصته من كلّ منها."
            />
          </NoRows>
        }
        testID="member-treatments"
      />
      {layer}
    </>
  );
}
