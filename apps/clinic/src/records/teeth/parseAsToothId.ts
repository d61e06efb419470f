import { createListParser } from '#/library/lists/urlState/parsers';
import type { UrlParser } from '#/library/lists/urlState/UrlParser';
import { type ToothId, toothIds } from './toothIds';

/** Reads and writes a tooth in the address as its two digits: "16" for `Tooth16`. */
export const parseAsToothId: UrlParser<ToothId> = {
  parse: (text) => toothIds.find((tooth) => tooth === `Tooth${text}`) ?? null,
  serialize: (tooth) => tooth.slice('Tooth'.length),
};
export const parseAsToothIdArray = createListParser(parseAsToothId);
