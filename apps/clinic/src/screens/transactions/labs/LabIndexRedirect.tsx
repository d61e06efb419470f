/*
 * Translates the query of a lab's bare address into a tab and its parameters, and falls back to
 * the payments if no tab comes out.
 */
import { type Href, Redirect, useLocalSearchParams } from 'expo-router';
import { DEFAULT_LAB_TAB } from './labPage';
import { translateLegacyLabQuery } from './translateLegacyLabQuery';

/** Redirects from a lab's address to one of its tabs. */
export function LabIndexRedirect() {
  // The id is kept out of the translation and put back last, so no translated parameter can
  // replace it.
  const { labId, ...query } = useLocalSearchParams<Record<string, string>>();
  const { tab, params } = translateLegacyLabQuery(query);
  return (
    <Redirect
      href={{ pathname: `/transactions/labs/[labId]/${tab ?? DEFAULT_LAB_TAB}`, params: { ...params, labId } } as Href}
    />
  );
}
