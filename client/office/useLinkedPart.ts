import { useEffect } from 'react';
import { useLocation } from 'react-router';

/** Shows a part far down on a long page, once it is there, to whoever comes by a link to it: `#departments`. */
export function useLinkedPart(id: string): void {
  const wanted = useLocation().hash === `#${id}`;
  useEffect(() => {
    if (wanted) document.getElementById(id)?.scrollIntoView();
  }, [id, wanted]);
}
