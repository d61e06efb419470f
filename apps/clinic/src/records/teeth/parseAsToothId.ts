import { Constants, type Enum } from '@quorvelane/domain/enums';
import { createListParser } from '../../library/lists/urlState/parsers';
import type { UrlParser } from '../../library/lists/urlState/UrlParser';

const TEETH = Constants.public.Enums.ToothId;

/** A tooth by its two digits. */
export const parseAsToothId: UrlParser<Enum<'ToothId'>> = {
  parse: (text) => TEETH.find((tooth) => tooth === `Tooth${text}`) ?? null,
  serialize: (tooth) => tooth.slice('Tooth'.length),
};
export const parseAsToothIdArray = createListParser(parseAsToothId);
