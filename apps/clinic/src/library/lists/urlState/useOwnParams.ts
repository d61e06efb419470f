import { useEffect, useState } from 'react';
import { useAddress } from './address';
import { pickOwnParams, type UrlTexts } from './pickOwnParams';

const NOTHING = '{}';

/**
 * A screen's own parameters. When another clinic is chosen, they go: they name doctors and patients of the former
 * one, and until the address is clean they are not handed out.
 */
export const useOwnParams = (keys: readonly string[], clinicId?: string | null) => {
  const { params, setParams, isFocused } = useAddress();
  const text = JSON.stringify(pickOwnParams(params, new Set(keys)));

  const [known, setKnown] = useState<{ clinicId?: string | null; text?: string }>({ clinicId });
  let former = known;
  if (known.clinicId !== clinicId) former = { clinicId, text: known.clinicId ? text : undefined };
  else if (known.text && known.text !== text) former = { clinicId };
  if (former !== known) setKnown(former);
  // Known during the render, and not after it: queries for which screens suspend start while they render.
  const isOutdated = text !== NOTHING && text === former.text;

  useEffect(() => {
    // While another screen is in front, the address is that one's.
    if (!isOutdated || !isFocused) return;
    setParams(Object.fromEntries(Object.keys(JSON.parse(text)).map((key) => [key, undefined])));
  }, [isOutdated, isFocused, text, setParams]);

  return { params, setParams, isFocused, own: JSON.parse(isOutdated ? NOTHING : text) as UrlTexts, isOutdated };
};
