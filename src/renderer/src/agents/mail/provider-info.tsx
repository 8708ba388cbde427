/*
 * Tells the person what is known about the provider of the entered address. ProviderStrip follows
 * the lookup, from the spinner to the name and the origin of the servers, and ProviderGuide lists
 * what to set up at the provider. Both only read: the lookup itself runs in the editor.
 */
import { Button } from 'bolm-ui/button';
import { Notice } from 'bolm-ui/notice';
import { Spinner } from 'bolm-ui/spinner';
import type { MailPreset } from '@/lib/api/mailboxes';
import { translate } from '@/lib/texts/translate';
import { httpUrlOrNull, openUrlExternally } from '@/rich-text/links';
import { translateRich } from '@/ui/translate-rich';
import { draftAddress, hasPreset, MAILBOX_ADDRESS_PATTERN } from './draft';
import { ProviderMark } from './provider-mark';
import { mailProviderGuide, providerSourceText } from './providers';
import type { MailboxEditor } from './use-mailbox-editor';

/** Shows the provider of the entered address, and how its servers were found. */
export function ProviderStrip({ editor }: { editor: MailboxEditor }) {
  const { draft, preset, presetLoading } = editor;
  const address = draftAddress(draft);
  // Nothing is shown for an incomplete address. presetLoading is already true during the short
  // wait before the request, so the spinner appears as soon as the address is complete.
  const shown = MAILBOX_ADDRESS_PATTERN.test(address) && (preset || presetLoading);
  // An unnamed provider is shown as the part of the address after the @. If the draft doesn't use
  // the servers of the preset, the text names the IMAP host that stays in place, or nothing if
  // there is none.
  return (
    // Always rendered, because screen readers only announce changes inside an existing status element.
    <div role="status" className="mail-strip">
      {shown && (
        <div className="mail-provider">
          {preset ? (
            <>
              <ProviderMark id={preset.provider?.id} />
              <span>
                <b>{preset.provider?.name ?? address.split('@')[1]}</b>
                {hasPreset(draft, preset)
                  ? providerSourceText(preset)
                  : draft.imap_host && translate('mail.serversStay', { host: draft.imap_host })}
              </span>
            </>
          ) : (
            <>
              <span className="mail-mark">
                <Spinner size={14} label="" />
              </span>
              <span>{translate('mail.providerLooking')}</span>
            </>
          )}
        </div>
      )}
    </div>
  );
}

/** Shows what the person has to do at their mail provider before the mailbox can be used. */
export function ProviderGuide({ preset }: { preset: MailPreset }) {
  const guide = mailProviderGuide(preset.provider?.id);
  // The built-in guide takes precedence over the hint of the preset. Without either of them there
  // is no notice, even if the preset has a help link.
  if (!guide && !preset.hint) return null;
  // Null leaves out the button, so only a link that passes this check is ever opened.
  const url = httpUrlOrNull(preset.help_url ?? '');
  return (
    <Notice tone={preset.oauth_warning ? 'warn' : 'info'} icon={preset.app_password ? 'key' : 'info'}>
      {guide ? (
        <>
          <b>{translate(guide.title, guide.values)}</b>
          <ol className="mail-steps">
            {guide.steps.map((step) => (
              <li key={step}>{translateRich(step, guide.values)}</li>
            ))}
          </ol>
        </>
      ) : (
        preset.hint
      )}
      {url && (
        <Button
          variant="ghost"
          size="sm"
          iconEnd="external"
          className="mail-help"
          onClick={() => openUrlExternally(url)}
        >
          {translate(preset.app_password ? 'mail.appPasswordLink' : 'mail.helpLink')}
        </Button>
      )}
    </Notice>
  );
}
