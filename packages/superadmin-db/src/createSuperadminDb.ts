/*
 * Sets up the four collections of the operators' console and the lookups between them and their
 * table names. `createSuperadminDbFromTrpc` maps the API's procedures to plain functions and hands
 * them to `createSuperadminDb`, which gives each collection its own list function. Alerts and
 * their translations also get the shared `upload`; organizations and memberships don't, so they
 * are read-only. All four use the same query client, and therefore one cache.
 */
import type { Collection } from '@tanstack/db';
import type { QueryClient } from '@tanstack/react-query';
import { createSuperadminCollection } from './createSuperadminCollection.ts';
import type { SuperadminListInput, SuperadminMutationBatch, Upload } from './messages.ts';
import {
  type AlertTranslation,
  alertTranslations,
  alertTranslationsInitializer,
  alertTranslationsMutator,
  type OrganizationDto,
  organizationDtoSchema,
  type SystemAlert,
  systemAlerts,
  systemAlertsInitializer,
  systemAlertsMutator,
  type UserMembershipDto,
  userMembershipDtoSchema,
} from './tables.ts';

/**
 * These names are sent with each mutation, and the written rows are looked up under them in the
 * answer to an upload. They have to match the server's names, or the answer's rows aren't found.
 */
export const SYSTEM_ALERTS_TABLE = 'system_alerts';
export const ALERT_TRANSLATIONS_TABLE = 'alert_translations';
export const ORGANIZATIONS_TABLE = 'organizations';
export const USER_MEMBERSHIPS_TABLE = 'user_organization_associations';

/**
 * Each key must be unique, since it separates the table's cached queries from the others and,
 * joined with colons, becomes the collection's id: `superadmin:systemAlerts`. The common first
 * part lets one invalidation of `['superadmin']` reach all of them.
 */
export const SYSTEM_ALERTS_QUERY_KEY = ['superadmin', 'systemAlerts'] as const;
export const ALERT_TRANSLATIONS_QUERY_KEY = ['superadmin', 'alertTranslations'] as const;
export const ORGANIZATIONS_QUERY_KEY = ['superadmin', 'organizations'] as const;
export const USER_MEMBERSHIPS_QUERY_KEY = ['superadmin', 'userMemberships'] as const;

type Read<Row> = { queryClient: QueryClient; fetch: (input: SuperadminListInput) => Promise<Row[]> };
type ReadAndWrite<Row> = Read<Row> & { upload: Upload };

const getKey = ({ id }: { id: string }) => id;

/**
 * `upload` is taken out first because the collection expects it inside `mutations`. The id breaks
 * ties in the order: of two alerts with the same `updated_at`, the one with the greater id comes
 * first, so that pages neither repeat nor skip rows.
 */
export const createSystemAlertsCollection = ({ upload, ...read }: ReadAndWrite<SystemAlert>) =>
  createSuperadminCollection({
    ...read,
    table: SYSTEM_ALERTS_TABLE,
    queryKey: SYSTEM_ALERTS_QUERY_KEY,
    schema: systemAlerts,
    getKey,
    defaultOrderBy: [
      { field: 'updated_at', direction: 'desc' },
      { field: 'id', direction: 'desc' },
    ],
    mutations: { initializer: systemAlertsInitializer, mutator: systemAlertsMutator, upload },
  });

/**
 * The default order keeps the translations of one alert together, sorted by locale; the id settles
 * what is still equal.
 */
export const createAlertTranslationsCollection = ({ upload, ...read }: ReadAndWrite<AlertTranslation>) =>
  createSuperadminCollection({
    ...read,
    table: ALERT_TRANSLATIONS_TABLE,
    queryKey: ALERT_TRANSLATIONS_QUERY_KEY,
    schema: alertTranslations,
    getKey,
    defaultOrderBy: [
      { field: 'alert_id', direction: 'asc' },
      { field: 'locale', direction: 'asc' },
      { field: 'id', direction: 'asc' },
    ],
    mutations: { initializer: alertTranslationsInitializer, mutator: alertTranslationsMutator, upload },
  });

export const createOrganizationsCollection = (read: Read<OrganizationDto>) =>
  createSuperadminCollection({
    ...read,
    table: ORGANIZATIONS_TABLE,
    queryKey: ORGANIZATIONS_QUERY_KEY,
    schema: organizationDtoSchema,
    getKey,
    defaultOrderBy: [{ field: 'created_at', direction: 'desc' }],
  });

export const createUserMembershipsCollection = (read: Read<UserMembershipDto>) =>
  createSuperadminCollection({
    ...read,
    table: USER_MEMBERSHIPS_TABLE,
    queryKey: USER_MEMBERSHIPS_QUERY_KEY,
    schema: userMembershipDtoSchema,
    getKey,
    defaultOrderBy: [{ field: 'created_at', direction: 'asc' }],
  });

type List<Row> = (input: SuperadminListInput) => Promise<{ data: Row[] }>;

type Dependencies = {
  queryClient: QueryClient;
  listSystemAlerts: List<SystemAlert>;
  listAlertTranslations: List<AlertTranslation>;
  listOrganizations: List<OrganizationDto>;
  listUserMemberships: List<UserMembershipDto>;
  upload: Upload;
};

/**
 * The platform's data for the operators' console: read and written through the server, never through the device's
 * database.
 */
export const createSuperadminDb = ({ queryClient, upload, ...lists }: Dependencies) => {
  // The list procedures wrap their rows in `data`, while a collection expects the bare array. A
  // failed request rejects here as well and so reaches the query.
  const read = <Row>(list: List<Row>): Read<Row> => ({
    queryClient,
    fetch: async (input) => (await list(input)).data,
  });
  const collections = {
    systemAlerts: createSystemAlertsCollection({ ...read(lists.listSystemAlerts), upload }),
    alertTranslations: createAlertTranslationsCollection({ ...read(lists.listAlertTranslations), upload }),
    organizations: createOrganizationsCollection(read(lists.listOrganizations)),
    userMemberships: createUserMembershipsCollection(read(lists.listUserMemberships)),
  };
  // The row types differ, so the collections are cast to one common type that knows only the id
  // and the two write utilities. A new collection has to be entered here too, or neither lookup
  // finds it.
  const byTable = new Map<string, AnyCollection>([
    [SYSTEM_ALERTS_TABLE, collections.systemAlerts as unknown as AnyCollection],
    [ALERT_TRANSLATIONS_TABLE, collections.alertTranslations as unknown as AnyCollection],
    [ORGANIZATIONS_TABLE, collections.organizations as unknown as AnyCollection],
    [USER_MEMBERSHIPS_TABLE, collections.userMemberships as unknown as AnyCollection],
  ]);
  // The same pairs reversed. The collection object itself is the key, so only the very instances
  // created above are found, not another collection with the same id.
  const tables = new Map<unknown, string>([...byTable].map(([table, collection]) => [collection, table]));
  return {
    collections,
    upload,
    // Takes any value and gives undefined for one that isn't a collection of this store.
    resolveTable: (collection: unknown): string | undefined => tables.get(collection),
    resolveCollection: (table: string): AnyCollection | undefined => byTable.get(table),
  };
};

type AnyRow = { id: string };
/** A collection of the store, whatever its rows are. */
type AnyCollection = Collection<AnyRow, string> & {
  utils: { writeUpsert(rows: AnyRow[]): Promise<void>; writeDelete(keys: string[]): Promise<void> };
};

export type SuperadminDb = ReturnType<typeof createSuperadminDb>;

type Answer<Row> = Promise<{ data: Row[] }>;

/** The part of the API's client that the store needs. */
type PlatformClient = {
  /**
   * Only the shape is required, so a test can pass a plain object with these functions.
   * Memberships are listed under `users`, unlike the other three.
   */
  platform: {
    systemAlerts: { list: { query(input: SuperadminListInput): Answer<SystemAlert> } };
    alertTranslations: { list: { query(input: SuperadminListInput): Answer<AlertTranslation> } };
    organizations: { list: { query(input: SuperadminListInput): Answer<OrganizationDto> } };
    users: { memberships: { query(input: SuperadminListInput): Answer<UserMembershipDto> } };
    tx: { upload: { mutate(batch: SuperadminMutationBatch): ReturnType<Upload> } };
  };
};

export const createSuperadminDbFromTrpc = ({ platform }: PlatformClient, queryClient: QueryClient): SuperadminDb =>
  createSuperadminDb({
    queryClient,
    listSystemAlerts: (input) => platform.systemAlerts.list.query(input),
    listAlertTranslations: (input) => platform.alertTranslations.list.query(input),
    listOrganizations: (input) => platform.organizations.list.query(input),
    listUserMemberships: (input) => platform.users.memberships.query(input),
    upload: (batch) => platform.tx.upload.mutate(batch),
  });
