import { Button } from 'bolm-ui/button';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';

export function CopyButton({ text, label }: { text: string; label: string }) {
  const [copied, setCopied] = useState(false);
  const copy = () => {
    // Without a clipboard the text can still be selected.
    void navigator.clipboard?.writeText(text).catch(() => {});
    setCopied(true);
  };
  return (
    <Button size="sm" variant="ghost" icon={copied ? 'check' : 'copy'} onClick={copy}>
      {copied ? translate('security.copied') : label}
    </Button>
  );
}
