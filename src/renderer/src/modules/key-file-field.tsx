/*
 * Lets the person supply a key by choosing a file or by pasting it. Both ways end in `onChange`
 * with plain text, so the caller owns the value, while this component remembers only the file's
 * name, whether the paste area is open and the last error. A chosen file is checked for size and
 * then for a key header before it replaces anything.
 */
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import type { IconName } from 'bolm-ui/icon-names';
import { TextArea } from 'bolm-ui/text-field';
import { type ChangeEvent, useRef, useState } from 'react';
import type { ModuleField } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { ErrorHint } from '@/ui/error-banner';

const MAX_BYTES = 20_000;
/**
 * Matches with or without words for the kind of key, so both `PRIVATE KEY` and `RSA PRIVATE KEY`
 * pass between the dashes, but `PUBLIC KEY` doesn't. The rest of the key isn't checked.
 */
const KEY_HEADER = /-----BEGIN (?:[A-Z ]+ )?PRIVATE KEY-----/;

interface ModuleKeyFileFieldProps {
  field: ModuleField;
  id: string;
  value: string;
  onChange: (text: string) => void;
}

function KeyState({ field, value, file }: { field: ModuleField; value: string; file: string }) {
  // The first match wins: a file chosen now, then text in the form, then a secret that the service
  // already has. With none of them, the accepted file types are shown without an icon.
  const [icon, text]: [IconName | '', string | undefined] = file
    ? ['check', translate('modmgr.fileLoaded', { file })]
    : value
      ? ['check', translate('modmgr.secretSet')]
      : field.has_value
        ? ['lock', translate('modmgr.secretSet')]
        : ['', field.file_accept];
  return (
    <span className="mod-key-state">
      {icon && <Icon name={icon} size={14} />}
      {text}
    </span>
  );
}

/** A field for a private key, which is read from a file or pasted. The file itself isn't uploaded. */
export function ModuleKeyFileField({ field, id, value, onChange }: ModuleKeyFileFieldProps) {
  const picker = useRef<HTMLInputElement>(null);
  const [file, setFile] = useState('');
  const [pasting, setPasting] = useState(false);
  const [error, setError] = useState('');

  const read = async (event: ChangeEvent<HTMLInputElement>) => {
    // The file must be taken before the input is reset, because the reset empties its list of
    // files.
    const chosen = event.target.files?.[0];
    // Without this, choosing the same file again would fire no event.
    event.target.value = '';
    if (!chosen) return;
    setError('');
    // The size is known without reading the file, so one that is too big is never loaded. Exactly
    // 20,000 bytes still pass.
    if (chosen.size > MAX_BYTES) return setError(translate('modmgr.fileTooBig'));
    const text = (await chosen.text()).trim();
    // A refused file leaves the earlier value and file name as they were, since both are set only
    // below.
    if (!KEY_HEADER.test(text)) return setError(translate('modmgr.fileNotKey'));
    setFile(chosen.name);
    setPasting(false);
    onChange(text);
  };

  return (
    <div className="mod-key">
      <div className="mod-key-line">
        <Button id={id} size="sm" icon="paperclip" onClick={() => picker.current?.click()}>
          {translate(file || field.has_value ? 'modmgr.fileReplace' : 'modmgr.file')}
        </Button>
        <KeyState field={field} value={value} file={file} />
        {!pasting && (
          <Button
            size="sm"
            variant="ghost"
            onClick={() => {
              setPasting(true);
              // The name would no longer fit once the text is edited. The value itself stays, so a
              // key loaded from a file appears in the text area.
              setFile('');
            }}
          >
            {translate('modmgr.filePaste')}
          </Button>
        )}
      </div>
      <input
        ref={picker}
        type="file"
        hidden
        accept={field.file_accept}
        onChange={(event) => void read(event)}
      />
      {pasting && (
        <TextArea
          className="mod-masked"
          label={field.label}
          quietLabel
          rows={4}
          mono
          autoFocus
          autoComplete="off"
          spellCheck={false}
          placeholder={field.has_value ? translate('modmgr.secretKept') : field.placeholder}
          value={value}
          onChange={(event) => {
            // An error about a file that was refused earlier doesn't apply to typed text, which
            // isn't checked here.
            setError('');
            onChange(event.target.value);
          }}
        />
      )}
      <ErrorHint>{error}</ErrorHint>
    </div>
  );
}
