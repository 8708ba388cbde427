export interface UnsureText {
  text: string;
  from: number;
  to: number;
}

/** Dims the words that may still change while somebody speaks. */
export const UnsureMirror = ({ text, from, to }: UnsureText) => (
  <div className="composer-mirror bw-scroll" aria-hidden>
    {text.slice(0, from)}
    <span className="composer-unsure">{text.slice(from, to)}</span>
    {text.slice(to)}
  </div>
);
