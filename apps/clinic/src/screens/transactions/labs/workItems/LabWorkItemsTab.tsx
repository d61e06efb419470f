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
import { DentalProthesis } from '../../../../records/labs/DentalProthesis';
import { useChangeLabWorkStatus } from '../../../../records/labs/useChangeLabWorkStatus';
import { useTreatmentTransactionGates } from '../../../../records/treatments/transactionGates';
import { useCanEditLabWork } from '../../../../records/treatments/treatmentAbilities';
import { AccountExportButton } from '../../accounts/AccountExportButton';
import { AccountToolbar } from '../../accounts/AccountToolbar';
import { AccountTableHead } from '../../accounts/table/AccountTableHead';
import { hasTabFilters, WORK_ITEMS_TAB_FILTER_KEYS } from '../labPage';
import { LabTabPills } from '../pills/LabTabPills';
import { useLabPage } from '../useLabPage';
import type { LabWorkItem } from './createBuildLabWorkItemsQuery';
import { LabOverpaidAlert } from './LabOverpaidAlert';
import { LabWorkItemRow } from './LabWorkItemRow';
import { labWorkItemsExportConfig, labWorkItemsExportFilters } from './labWorkItemsExport';
import { useLabWorkItems } from './useLabWorkItems';

const COLUMNS = ['العمل والمريض', 'تاريخ الإنشاء', 'الحالة', 'التكلفة', 'المدفوع للمخبر', 'المتبقي'];
/** The list's name in usage events. */
const LAB_WORK_ITEMS_LIST = 'lab_work_items';
const NO_ROWS: readonly never[] = [];
const labWorkIcon = stateIcon(DentalProthesis);
const keyOf = ({ id }: LabWorkItem) => id;

/** What a lab makes for the clinic, and what is left to pay for each piece. */
export function LabWorkItemsTab() {
  const { labId, labName, state, setState, completelyEmptyTabs, canPayLab, openPayment } = useLabPage();
  const { locale } = useLocale();
  const system = useSystem();
  const placeKey = `${LAB_WORK_ITEMS_LIST}:${labId}`;
  const [searchText, setSearchText] = useKeptState(`${placeKey}:search`, '');
  const { rows: read, filters, buildQuery, searchTerm, ...list } = useLabWorkItems(searchText);
  // What was paid comes after the work: meanwhile too much would seem to be owed.
  const { isFirstSyncCompleted: isSynced } = useSystemStatus();
  const rows = isSynced ? read : NO_ROWS;
  const { trackResultOpened } = useListSearchTracking(LAB_WORK_ITEMS_LIST, searchText);
  const canEdit = useCanEditLabWork();
  const { canAddFor } = useTreatmentTransactionGates();
  const changeStatus = useChangeLabWorkStatus();
  const renderItem = useCallback(
    ({ item, index }: { item: LabWorkItem; index: number }) => (
      <LabWorkItemRow
        item={item}
        index={index}
        searchTerm={searchTerm}
        onOpen={trackResultOpened}
        // Nothing of an archived patient changes, but the lab is still to be paid.
        onStatusChange={
          canEdit(item.assigned_organization_member_id) && !item.patient_archived_at ? changeStatus : undefined
        }
        onPay={canPayLab && canAddFor(item.assigned_organization_member_id) ? openPayment : undefined}
      />
    ),
    [searchTerm, trackResultOpened, canEdit, changeStatus, canPayLab, canAddFor, openPayment],
  );
  return (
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
              label: 'بحث في الأعمال',
              isDisabled: completelyEmptyTabs['work-items'],
              testID: 'lab-work-items-search',
            }}
            pills={<LabTabPills tab="work-items" />}
            exportButton={
              <AccountExportButton
                config={labWorkItemsExportConfig(locale)}
                title={`الأعمال المخبرية - ${labName}`}
                filters={labWorkItemsExportFilters(state, searchText)}
                fetchRows={(signal) => fetchAllDatabaseListRows({ ...system, buildQuery, signal })}
                isEmpty={rows.length === 0}
              />
            }
          />
          {isSynced && (
            <LabOverpaidAlert labId={labId} filters={filters} onShowOverpaid={() => setState({ wPay: ['overpaid'] })} />
          )}
          {rows.length > 0 && <AccountTableHead columns={COLUMNS} />}
        </>
      }
      ListEmptyComponent={
        <NoRows
          variant="compact"
          name="الأعمال المخبرية"
          icon={labWorkIcon}
          isLoading={list.isLoading}
          error={list.error}
          onRetry={list.reload}
          isSynced={isSynced}
          isFiltered={searchText !== '' || hasTabFilters(state, 'work-items')}
          onClearFilters={() => {
            setSearchText('');
            setState(clearKeys(WORK_ITEMS_TAB_FILTER_KEYS));
          }}
          clearTestID="lab-work-items-clear-filters"
          nothingFound={{ title: 'لا نتائج', subtitle: 'جرّب إزالة التصفية للاطلاع على كافة الأعمال المخبرية' }}
        >
          <NonIdealState
            variant="compact"
            icon={labWorkIcon}
            title="لا أعمال مخبرية"
            subtitle="لا أعمال مخبرية مسجّلة لدى هذا المخبر"
          />
        </NoRows>
      }
      testID="lab-work-items"
    />
  );
}
