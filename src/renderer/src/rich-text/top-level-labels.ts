const words = (text: string): ReadonlySet<string> => new Set(text.split(' '));

/** A bare host with one of these top-level domains becomes a link. */
export const COMMON_TLDS = words(
  'com net org edu gov io co ai dev me im gl vc tv fm gg ly xyz de at ch li lu nl be fr it es pt uk ie dk se no fi cz sk hu si hr ro bg gr tr ru ua lt lv ee eu us ca mx br ar cl pe au nz jp cn kr tw hk sg th vn ph za ng ke il ae sa ir pk bd',
);

/** Top-level domains that are also file extensions or words. A bare host with one needs a leading "www." or a path. */
export const AMBIGUOUS_TLDS = words(
  'py sh md rs pl is cc so ps in app zip mov tf ml pm am ms mk rb sc to id my by int mil info biz page link email work works life group team center store shop news tools design media network systems software company space website wiki art bio eco travel studio agency digital social solutions academy jobs careers club today world live online site tech cloud blog',
);
