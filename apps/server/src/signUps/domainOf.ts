import { domainToASCII } from 'node:url';
import { dropDirectionMarks } from '@quorvelane/domain/arabic';

/**
 * The domain of an address, and of whatever operators paste in its place: what they block must be what sign-ups are
 * compared with. Empty for some nonsense.
 *
 *     domainOf(' ali@SPAM.example') // 'spam.example'
 *     domainOf('https://www.spam.example:8080/inbox') // 'spam.example'
 */
export const domainOf = (typed: string): string => {
  const host = dropDirectionMarks(typed)
    .trim()
    .replace(/^[a-z][a-z\d+.-]*:\/\/([^/?#]*).*$/is, '$1')
    .replace(/^.*@/s, '')
    .replace(/[:/?#].*$/s, '')
    // The quotes, brackets and commas of the text that it was copied from. Some could stand in a domain.
    .replace(/^[^\p{L}\p{N}]+|[^\p{L}\p{M}\p{N}]+$/gu, '');
  // Names that begin with "xn--" but stand for none are nonsense to `domainToASCII`, and get mail all the same.
  const domain = /^[a-z\d.-]+$/i.test(host) ? host.toLowerCase() : domainToASCII(host);
  // Nobody gets mail at "www.": a page's address was pasted.
  return domain.replace(/^www\.(?=.+\.)/, '');
};

/** The domain itself, then those above it, but for the last: "mail.spam.example", "spam.example". */
export const withParents = (domain: string): string[] => {
  const labels = domain.split('.');
  return labels.slice(0, -1).map((_, index) => labels.slice(index).join('.'));
};
