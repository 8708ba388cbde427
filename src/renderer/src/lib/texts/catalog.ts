export const catalog: Record<'de' | 'en', Record<string, string>> = { de: {}, en: {} };
