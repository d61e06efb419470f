/*
 * Turns the active transaction filters into the lines of text that an exported file lists about
 * itself. `transactionExportFilters` adds the search text to the filters, and each describer then
 * makes a line from the value of its own filter. Filters that hold ids look up names in the
 * database first; what can't be found is left out of the file.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { ExportConfig } from '#/library/export/ExportConfig';
import { createBuildWalletsQuery } from '#/records/money/wallets/createBuildWalletsQuery';
import { createBuildDefaultWalletNamesQuery, defaultWalletNamesOf } from '#/records/money/wallets/defaultWalletNames';
import { parseWalletKey } from '#/records/money/wallets/walletKeys';
import { readServiceNames } from '#/records/services/readServiceNames';
import { readMemberNames } from '#/records/team/memberQueries';
import {
  dayLine,
  lineOf,
  patientsLine,
  searchForExport,
  treatmentFilterDescribers,
} from '#/records/treatments/list/treatmentExport';
import { TREATMENT_STATUS_LABELS } from '#/records/treatments/status/treatmentStatus';
import { getFullName } from '#/utils/getFullName';
import { TRANSACTION_TYPE_LABELS, type TransactionFilters } from '../transactionFilters';
import { walletLabelInFile } from './walletLabelInFile';

export type TransactionExportFilters = TransactionFilters & { search: string | null };

/**
 * A blank search text gives no line in the file, and spaces around a text are dropped.
 */
export const transactionExportFilters = (
  filters: TransactionFilters,
  searchText: string,
): TransactionExportFilters => ({
  ...filters,
  search: searchForExport(searchText),
});

/**
 * Returns one entry per key, in the order of the keys. A wallet that isn't found, or has no
 * currency, gives an empty entry, which the finished line skips.
 */
const readWalletLabels = async (db: Kysely<ClinicDatabase>, keys: readonly string[], organizationId: string) => {
  const names = defaultWalletNamesOf(await createBuildDefaultWalletNamesQuery(organizationId)(db).execute());
  const wallets = await createBuildWalletsQuery(organizationId)(db).execute();
  return keys.map((key) => {
    const parsed = parseWalletKey(key);
    // A default wallet has no row among the wallets: its key carries the currency, and its name
    // may be missing.
    if (parsed.kind === 'default') return walletLabelInFile(names[parsed.currency], parsed.currency);
    const wallet = wallets.find(({ id }) => id === parsed.walletId);
    return wallet?.currency && walletLabelInFile(wallet.name, wallet.currency);
  });
};

/** Describes the active filters in exported files. */
export const getTransactionFilterDescribers = (locale: string) =>
  ({
    transactionTypes: (types) =>
      lineOf(
        'النوع',
        types.map((type) => TRANSACTION_TYPE_LABELS[type]),
      ),
    startDate: dayLine('من تاريخ', locale),
    endDate: dayLine('إلى تاريخ', locale),
    patientProfileIds: patientsLine('المريض'),
    // A treatment is described by the name of its type, so this takes two steps: from treatment to
    // type id, then to the name. If either is missing, there is no line.
    treatmentId: async (id, db, organizationId) => {
      const treatment = await db
        .selectFrom('treatments')
        .where('id', '=', id)
        .select('treatment_type_id')
        .executeTakeFirst();
      const typeId = treatment?.treatment_type_id;
      return typeId ? lineOf('المعالجة', await readServiceNames(db, [typeId], organizationId)) : null;
    },
    treatmentTypeIds: treatmentFilterDescribers(locale).services,
    treatmentStatuses: (statuses) =>
      lineOf(
        'حالة المعالجة',
        statuses.map((status) => TREATMENT_STATUS_LABELS[status]),
      ),
    expenseCategoryIds: async (ids, db) => {
      // Null stands for expenses without a category. SQL's `in` never matches null, so it is taken
      // out of the query and comes back as a label at the end: [null, 'rent'] gives the name of
      // 'rent', then the label. For [null] alone the query finds nothing and only the label
      // remains.
      const chosen = ids.filter((id) => id !== null);
      const categories = await db.selectFrom('expense_categories').where('id', 'in', chosen).select('name').execute();
      return lineOf('فئة النفقة', [...categories.map(({ name }) => name), ids.includes(null) ? '(غير مصنّفة)' : null]);
    },
    beneficiaryMemberIds: async (ids, db) => lineOf('المستفيد', (await readMemberNames(db, ids)).map(getFullName)),
    walletKeys: async (keys, db, organizationId) => lineOf('المحفظة', await readWalletLabels(db, keys, organizationId)),
    search: treatmentFilterDescribers(locale).search,
  }) satisfies ExportConfig<never, TransactionExportFilters>['filterDescribers'];
