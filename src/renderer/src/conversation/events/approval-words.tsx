import { useLayoutEffect, useRef } from 'react';
import { translate } from '@/lib/texts/translate';

interface ApprovalWordsProps {
  text: string;
  /** Whether to show the whole text. Otherwise, a long one is cut off, which `onCut` reports. */
  whole: boolean;
  onCut: (cut: boolean) => void;
}

/** Shows exactly what an agent wants to do. No part of it may be scrolled out of sight while the person decides. */
export function ApprovalWords({ text, whole, onCut }: ApprovalWordsProps) {
  const words = useRef<HTMLPreElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text has another height
  useLayoutEffect(() => {
    const pre = words.current!;
    const measure = () => {
      const cut = pre.scrollHeight > pre.clientHeight + 1;
      pre.toggleAttribute('data-cut', cut);
      onCut(cut);
    };
    measure();
    const sizes = new ResizeObserver(measure);
    sizes.observe(pre);
    return () => sizes.disconnect();
  }, [text, whole, onCut]);
  return (
    <>
      <pre ref={words} className="os-approval-what" data-asked={whole ? 'whole' : 'start'}>
        {text}
      </pre>
      <p className="os-approval-more msg-hint">{translate('osApproval.goesOn')}</p>
    </>
  );
}
