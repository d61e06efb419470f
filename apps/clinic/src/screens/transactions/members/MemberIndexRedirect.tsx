import { type Href, Redirect, useLocalSearchParams } from 'expo-router';
import { DEFAULT_MEMBER_TAB, MEMBER_TABS } from './memberPage';

/** A member's bare address leads to one of the account's tabs. */
export function MemberIndexRedirect() {
  const { tab, ...params } = useLocalSearchParams<Record<string, string>>();
  const shown = MEMBER_TABS.find((known) => known === tab) ?? DEFAULT_MEMBER_TAB;
  return <Redirect href={{ pathname: `/transactions/members/[memberId]/${shown}`, params } as Href} />;
}
