import { Fragment, type ReactNode } from 'react';
import { classes } from '../../ui/classes';

/** A label, and at the end of the line what it says. Without a value there is no row. `ltr` is for figures. */
export function Row({ label, value, ltr }: { label: string; value?: ReactNode; ltr?: boolean }) {
  if (!value) return null;
  return (
    <div className={classes('tp-row', ltr && 'tp-code')}>
      <bdi>
        <Halves text={label} />
      </bdi>
      <bdi dir={ltr ? 'ltr' : undefined}>{value}</bdi>
    </div>
  );
}

/** A figure in the one column in which everything adds up. */
export function Sum({
  label,
  value,
  small,
  ltr,
}: {
  label: string;
  value: string;
  small?: boolean;
  ltr?: boolean;
}) {
  return (
    <div className={classes('tp-sum', small && 'tp-75')}>
      <span>
        <bdi dir={ltr ? 'ltr' : undefined}>
          <Halves text={label} />
        </bdi>
      </span>
      <span className="tp-fig">{value}</span>
    </div>
  );
}

/** A label in two languages breaks between them before it breaks within one. */
const Halves = ({ text }: { text: string }) =>
  text.split(/(?<=\/) /).map((half, at) => (
    <Fragment key={at}>
      {at > 0 && ' '}
      <span className="tp-half">{half}</span>
    </Fragment>
  ));

/** Something about the line above; its figure is counted there already and keeps out of the column. */
export function Detail({ children, value }: { children: ReactNode; value?: string }) {
  return (
    <div>
      <span>{children}</span>
      {value && <span className="tp-fig">{value}</span>}
    </div>
  );
}

/** A thin rule with a diamond. */
export const ReceiptOrnament = () => <div className="tp-orn">◆</div>;
