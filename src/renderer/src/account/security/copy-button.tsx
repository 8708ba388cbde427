import { Button } from 'bolm-ui/button';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';

export function CopyButton({ text, label }: { text: string; label: string }) {
  const [copied, setCopied] = useState(false);
  const copy = async () => {
    try {
      await navigator.clipboard.writeText(text);
      setCopied(true);
    } catch {
      // The text is a secret, so the toast doesn't show it. The person can select it beside the button.
      setCopied(false);
      showToast({ tone: 'error', title: translate('preview.copyFailed') });
    }
  };
  return (
    <Button size="sm" variant="ghost" icon={copied ? 'check' : 'copy'} onClick={() => void copy()}>
      {copied ? translate('security.copied') : label}
    </Button>
  );
}
