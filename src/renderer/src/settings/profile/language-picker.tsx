/*
 * Shows a language choice as a button with a menu, and adds a search field to the menu once the
 * list is long enough. The caller owns the chosen code and gets changes through onChange; the
 * picker itself holds only whether the menu is open and what has been typed. Options are turned
 * into display records once, then filtered by the query on each render, and both the rows and the
 * Enter key in the search field work on that filtered list. Choosing a row, or pressing Enter,
 * reports the code first and then closes the menu, which also clears the query.
 */
import { Icon } from 'bolm-ui/icon';
import { Menu, MenuChoice } from 'bolm-ui/menu';
import { type KeyboardEvent, useEffect, useMemo, useRef, useState } from 'react';
import { currentLang, translate } from '@/lib/texts/translate';
import { readLangPickOverrides, supportsFlagEmoji } from './flag-support';
import {
  flagEmoji,
  type LanguageInfo,
  languageInfo,
  languageShortCode,
  matchesLanguageQuery,
} from './language-info';
import './language-picker.css';

/**
 * Falls back to the short code when the language has no region or the platform can't draw flag
 * emoji. Both forms are hidden from screen readers, because the language name stands next to them
 * as text.
 */
const LanguageBadge = ({ region, code }: LanguageInfo) =>
  region && supportsFlagEmoji() ? (
    <span className="lang-flag" aria-hidden>
      {flagEmoji(region)}
    </span>
  ) : (
    <span className="lang-code" aria-hidden>
      {languageShortCode(code)}
    </span>
  );

interface LanguageSearchProps {
  query: string;
  onQuery: (query: string) => void;
  onEnter: () => void;
}

/** Searches a long list of languages. The menu around it must not react to the keys that are typed here. */
function LanguageSearch({ query, onQuery, onEnter }: LanguageSearchProps) {
  const input = useRef<HTMLInputElement>(null);
  useEffect(() => {
    // Delayed, because the menu takes the focus when it opens.
    const timer = setTimeout(() => input.current?.focus(), 30);
    // Without this, a menu that is closed within the 30 ms would leave its timer running after the
    // field is gone.
    return () => clearTimeout(timer);
  }, []);
  const press = (event: KeyboardEvent<HTMLInputElement>) => {
    // Escape and Tab must still reach the menu, so they return before propagation is stopped. All
    // other keys end here, otherwise typing a letter could also trigger the menu's own key
    // handling.
    if (event.key === 'Escape' || event.key === 'Tab') return;
    event.stopPropagation();
    if (event.key === 'ArrowDown') {
      event.preventDefault();
      // The prefix selector also matches the roles menuitemradio and menuitemcheckbox, so it finds
      // the first row whichever of these roles it has. With no rows left, the focus stays in the
      // field.
      event.currentTarget.closest('[role=menu]')?.querySelector<HTMLElement>('[role^=menuitem]')?.focus();
    }
    if (event.key === 'Enter') {
      event.preventDefault();
      onEnter();
    }
  };
  return (
    <div className="bw-search bw-input-wrap lang-search">
      <Icon name="search" size={14} className="bw-input-icon" />
      <input
        ref={input}
        className="bw-input"
        value={query}
        placeholder={translate('s1.lang.search')}
        aria-label={translate('s1.lang.search')}
        spellCheck={false}
        onChange={(event) => onQuery(event.target.value)}
        onKeyDown={press}
      />
    </div>
  );
}

interface LanguagePickerProps {
  value: string | null;
  options: readonly { code: string; name?: string }[];
  onChange: (code: string) => void;
  label: string;
  placeholder: string;
  disabled?: boolean;
  /** The number of options from which the menu has a search field. */
  searchFrom?: number;
}

export function LanguagePicker(props: LanguagePickerProps) {
  // A list of 7 options gets no search field by default, a list of 8 does. An override from
  // readLangPickOverrides wins over this value, even if it is 0.
  const { value, options, onChange, label, placeholder, disabled, searchFrom = 8 } = props;
  const [open, setOpen] = useState(false);
  const [query, setQuery] = useState('');
  const lang = currentLang();
  // Depends on the identity of the options array, so a caller that builds a new array on each
  // render loses the benefit of the memo.
  const languages = useMemo(
    () => options.map(({ code, name }) => languageInfo(code, lang, name)),
    [options, lang],
  );
  // A value that is missing from the options still gets a display record of its own, so the button
  // can show it although no row is marked. Only null leads to the placeholder.
  const chosen =
    value === null
      ? null
      : (languages.find(({ code }) => code === value.toLowerCase()) ?? languageInfo(value, lang));
  const shown = languages.filter((info) => matchesLanguageQuery(info, query));
  // Every way of closing has to go through here. Calling setOpen(false) directly would keep the
  // old query, and the next opening would start with a filtered list.
  const turn = (next: boolean) => {
    setOpen(next);
    if (!next) setQuery('');
  };
  const choose = (code: string) => {
    onChange(code);
    turn(false);
  };

  const face = (
    <>
      {chosen && <LanguageBadge {...chosen} />}
      <span className="bw-select-value" data-placeholder={chosen ? undefined : ''}>
        {chosen?.own ?? placeholder}
      </span>
    </>
  );
  // The aria-label replaces the button's content for screen readers, so it has to carry both the
  // label and the current choice, as in "Language: Choose a language".
  const name = `${label}: ${chosen?.own ?? placeholder}`;
  // This return must stay below the hooks, since React needs the same hooks in the same order when
  // disabled changes.
  if (disabled) return <span className="lang-fixed">{face}</span>;
  return (
    <Menu
      align="end"
      className="lang-menu"
      label={label}
      open={open}
      onOpenChange={turn}
      trigger={
        <button
          type="button"
          className="bw-select settings-select"
          data-size="sm"
          aria-label={name}
          title={chosen?.tip ?? placeholder}
        >
          {face}
          <Icon name="sort" size={14} className="bw-input-icon" />
        </button>
      }
    >
      {languages.length >= (readLangPickOverrides().searchFrom ?? searchFrom) && (
        <LanguageSearch query={query} onQuery={setQuery} onEnter={() => shown[0] && choose(shown[0].code)} />
      )}
      {shown.map((info) => (
        <MenuChoice
          key={info.code}
          on={info.code === chosen?.code}
          lead={<LanguageBadge {...info} />}
          title={
            <span title={info.tip}>
              {info.own}
              {info.ui !== info.own && <small className="lang-ui-name">{info.ui}</small>}
            </span>
          }
          onSelect={() => choose(info.code)}
        />
      ))}
      {shown.length === 0 && <p className="d1s-empty">{translate('s1.lang.none')}</p>}
    </Menu>
  );
}
