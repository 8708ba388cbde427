/*
 * Renders the collapsible part of the form with the mail servers, the user name and the display
 * name. Server is used once for IMAP and once for SMTP, and finds its fields in the draft through
 * the prefix in kind. Each change goes to editor.set. An edit of a server field also stops later
 * lookups from replacing the servers, while the two names have no such effect.
 */
import { Disclosure } from 'bolm-ui/disclosure';
import { Icon } from 'bolm-ui/icon';
import type { IconName } from 'bolm-ui/icon-names';
import { Select } from 'bolm-ui/select';
import { TextField } from 'bolm-ui/text-field';
import { type TextKey, translate } from '@/lib/texts/translate';
import { correctTyping } from '@/ui/correct-typing';
import { isValidPort } from './draft';
import type { MailboxEditor } from './use-mailbox-editor';

interface ServerProps {
  editor: MailboxEditor;
  /**
   * The prefix of the draft's keys: 'imap' leads to imap_host, imap_port and imap_tls. It must
   * match them exactly, and it also forms the placeholder of the host field.
   */
  kind: 'imap' | 'smtp';
  icon: IconName;
  title: TextKey;
  host: TextKey;
}

const TLS = [
  { value: 'ssl', label: 'SSL/TLS' },
  { value: 'starttls', label: 'STARTTLS' },
] as const;

/**
 * The port stays a string while it is typed, for example '9a93' becomes '993'. This removes
 * characters only; the range is left to isValidPort.
 */
const onlyDigits = (typed: string) => typed.replace(/\D/g, '');

function Server({ editor: { draft, set }, kind, icon, title, host }: ServerProps) {
  const port = draft[`${kind}_port`];
  return (
    <fieldset className="mail-server">
      <legend>
        <Icon name={icon} size={14} />
        {translate(title)}
      </legend>
      <TextField
        label={translate(host)}
        placeholder={`${kind}.example.com`}
        spellCheck={false}
        autoComplete="off"
        value={draft[`${kind}_host`]}
        onChange={(event) => set({ [`${kind}_host`]: event.target.value })}
      />
      <TextField
        label={translate('mail.port')}
        inputMode="numeric"
        autoComplete="off"
        value={port}
        aria-invalid={!isValidPort(port)}
        {...correctTyping(onlyDigits, (next) => set({ [`${kind}_port`]: next }))}
      />
      <Select
        label={translate('mail.tls')}
        value={draft[`${kind}_tls`]}
        options={TLS}
        onChange={(tls) => set({ [`${kind}_tls`]: tls })}
      />
    </fieldset>
  );
}

/** The settings of the mail servers. They are usually found automatically. */
export function ServerFields({ editor, agentName }: { editor: MailboxEditor; agentName: string }) {
  // Whether the section is open is kept in the editor, because a lookup that finds no servers, or
  // only guesses them, opens it.
  const { draft, set, advanced, setAdvanced } = editor;
  // Shown only while the section is closed, since the open fields already contain both hosts.
  // Without an IMAP host there is no summary, even if an SMTP host is entered.
  const summary = !advanced && draft.imap_host && `${draft.imap_host} · ${draft.smtp_host}`;
  return (
    <Disclosure
      label={translate('mail.advanced')}
      open={advanced}
      onOpenChange={setAdvanced}
      end={summary && <span className="mail-summary">{summary}</span>}
    >
      <div className="mail-form">
        <Server editor={editor} kind="imap" icon="arrowDown" title="mail.imap" host="mail.imapHost" />
        <Server editor={editor} kind="smtp" icon="send" title="mail.smtp" host="mail.smtpHost" />
        <TextField
          label={translate('mail.username')}
          spellCheck={false}
          autoComplete="off"
          value={draft.username}
          onChange={(event) => set({ username: event.target.value })}
        />
        <TextField
          label={translate('mail.displayName')}
          hint={translate('mail.displayNameHint')}
          placeholder={agentName}
          autoComplete="off"
          value={draft.display_name}
          onChange={(event) => set({ display_name: event.target.value })}
        />
      </div>
    </Disclosure>
  );
}
