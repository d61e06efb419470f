/**
 * Turns the names of what someone manages and views into one Arabic sentence, with a list
 * formatter that is made on first use and then shared by later calls.
 */
let conjunction: Intl.ListFormat | undefined;
const joinNames = (names: readonly string[]) => {
  conjunction ??= new Intl.ListFormat('ar', { type: 'conjunction' });
  return conjunction.format(names);
};

/** "يدير المرضى ويطّلع على الخدمات"; null if both lists are empty. */
export const accessSentence = ({
  managed,
  viewed,
}: {
  managed: readonly string[];
  viewed: readonly string[];
}): string | null => {
  const parts = [
    managed.length > 0 && `يدير ${joinNames(managed)}`,
    viewed.length > 0 && `يطّلع على ${joinNames(viewed)}`,
  ].filter((part) => part !== false);
  // A single clause comes back as it is.
  return parts.length > 0 ? joinNames(parts) : null;
};
