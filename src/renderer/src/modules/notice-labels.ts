/*
 * Picks the labels of the privacy notice for the current language.
 */
import { noticeLabels } from 'bolm-ui/privacy/notice-labels';
import { currentLang } from '@/lib/texts/translate';

/**
 * A function, so that the language is read at each call.
 */
export const privacyNoticeLabels = () => noticeLabels[currentLang()];
