import type { ReactNode } from 'react';
import { Panel } from '../../ui/Page';
import './report.css';

export type Section = { title: string; note?: ReactNode; extra?: ReactNode; body: ReactNode };
type Maybe<T> = T | false | null | undefined;

/** From top to bottom; those of an inner list stand side by side. */
export type SectionList = readonly Maybe<Section | Maybe<Section>[]>[];

export function Sections({ sections }: { sections: SectionList }) {
  return sections.map(section => {
    if (!Array.isArray(section)) return section && panelOf(section);
    const beside = section.filter(one => !!one);
    return (
      <div key={beside.map(one => one.title).join()} className="tv-beside">
        {beside.map(panelOf)}
      </div>
    );
  });
}

const panelOf = ({ title, note, extra, body }: Section) => (
  <Panel
    key={title}
    title={title}
    note={note}
    extra={typeof extra === 'string' ? <span className="text-ink-2">{extra}</span> : extra}
  >
    {body}
  </Panel>
);
