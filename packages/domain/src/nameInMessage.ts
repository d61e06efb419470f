const LONGEST_NAME = 40;

/** Many leave out the blank: "Dr.Rana" and "Smile.Dental" are names, not addresses. */
const DOT_IN_NAME = /(?<![\p{L}\p{N}.-])([Dd]r(?=\.\p{L})|[Pp]rof(?=\.\p{L})|\p{L}+(?=\.\p{Lu}))\./gu;

/** Whatever could be opened or called: links, addresses, phone numbers. */
const WAYS_OUT = [
  /\S*:\/\/\S*/g,
  /\S+@\S+/g,
  /\S*[a-z\d-]\.[a-z]{2,}\S*/gi,
  // Whatever stands between the digits: people read a number also with commas or invisible characters in it.
  /\+?[\d٠-٩۰-۹](?:[\s\p{P}\p{C}]*[\d٠-٩۰-۹]){5,}/gu,
];

/**
 * A name that people typed, for messages to others: cut to a name's length, and without anything that could be opened
 * or called. Our own words stand around it, and make whatever it says look like ours.
 *
 *     nameInMessage('د.رنا') // 'د. رنا'
 */
export const nameInMessage = (name: string): string => {
  const spaced = name.normalize('NFKC').replace(DOT_IN_NAME, '$1. ');
  const plain = WAYS_OUT.reduce((text, way) => text.replace(way, ' '), spaced)
    // Phones make links of words with a dot between them.
    .replace(/(\p{L})\.(?=\p{L})/gu, '$1. ')
    .replace(/[\s\p{C}]+/gu, ' ')
    .trim();
  const letters = Array.from(plain);
  return letters.length <= LONGEST_NAME
    ? plain
    : `${letters
        .slice(0, LONGEST_NAME - 1)
        .join('')
        .trimEnd()}…`;
};
