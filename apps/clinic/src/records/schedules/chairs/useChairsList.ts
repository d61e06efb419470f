/*
 * Reads the selected clinic's chairs as a searchable list and words each for display. Listed
 * chairs and ones looked up singly go through the same wording, so they read alike.
 */
import { useSystem } from '#/library/data/liveQueries';
import { useDatabaseList } from '#/library/lists/paging/useDatabaseList';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { createBuildChairsListQuery } from './createBuildChairsListQuery';

type Chair = { name: string | null; hex_color: string | null; archived_at: string | null };

/**
 * An archived chair gets a suffix after its name. Without a name, or without a row at all, the
 * text stays empty and no suffix is added.
 */
const described = (chair: Chair | undefined) => {
  const name = chair?.name || '';
  return {
    textValue: name && chair?.archived_at ? `${name} (مؤرشف)` : name,
    hex_color: chair?.hex_color,
    archived_at: chair?.archived_at,
  };
};

/** The clinic's chairs to pick from. */
export const useChairsList = ({ includeArchived = false } = {}) => {
  const { db } = useSystem();
  const { organizationId } = useNullableOrganization();
  // The key names both inputs of the query, so lists for another clinic or with archived chairs
  // are told apart.
  const list = useDatabaseList({
    name: 'appointment-form:chairs-combobox',
    key: ['chairs', organizationId, includeArchived],
    autoFilter: true,
    skipCount: true,
    buildQuery: createBuildChairsListQuery(organizationId, { includeArchived }),
    getTextValueWithExtraPropsForItem: described,
  });
  // The lookup must come after the spread, since it replaces a member of the same name.
  return {
    ...list,
    /** Describes a chosen chair that the list lacks, such as one that was archived since. */
    getTextValueWithExtraPropsForItem: async ({ key }: { key: string | null }) =>
      described(
        await createBuildChairsListQuery(organizationId, { includeArchived: true })(db)
          .where('id', '=', key)
          .executeTakeFirst(),
      ),
  };
};

export type ChairListItem = ReturnType<typeof useChairsList>['items'][number];
