import { EPS } from '../../../../shared/money/fils';

const OWN = 'business_id = app_current_business()';

/**
 * Goods take their price along to another location. So when a delivery is undone, its price must leave with it wherever
 * its goods went.
 *
 * `transfer_ship` notes also what a location sends among its arrivals, with a quantity of 0. There `forgetArrivals`
 * corrects what the goods cost when they left. With that price, the item's arrivals in all locations are averaged again,
 * in the order in which they came.
 *
 * If no cost is known without the delivery, the goods cost what the next purchase does: most likely it is the same one,
 * entered again. Until then they keep their price.
 */
export const repriceSql = `
-- As averageCost.
CREATE FUNCTION average_cost(on_hand double precision, cost double precision, qty double precision, price double precision,
                             is_free integer DEFAULT 0) RETURNS double precision LANGUAGE sql IMMUTABLE
  RETURN CASE WHEN price <= 0 AND is_free = 0 THEN cost WHEN on_hand <= 0 OR cost = 0 THEN price
              ELSE (on_hand * cost + GREATEST(qty, 0) * price) / (on_hand + GREATEST(qty, 0)) END;

CREATE FUNCTION transfer_reprice() RETURNS trigger LANGUAGE plpgsql SECURITY DEFINER AS $$
DECLARE item text := COALESCE(NEW.inventory_id, OLD.inventory_id); came record;
        cost double precision; price double precision; costs jsonb := '{}'; prices jsonb := '{}';
BEGIN
  -- Most goods stay where they came in. And a purchase only tells the price of goods that left without one.
  IF NOT EXISTS (SELECT 1 FROM stock_arrivals WHERE ${OWN} AND inventory_id = item AND quantity = 0
                    AND (TG_OP = 'DELETE' OR avg_cost_before = 0)) THEN RETURN NULL; END IF;
  FOR came IN
    SELECT a.*, average_cost(on_hand, avg_cost_before, a.quantity, unit_cost, is_free) AS average,
           LEAD(avg_cost_before, 1, i.avg_cost) OVER (PARTITION BY branch_id ORDER BY a.id) AS cost_after
      FROM stock_arrivals a JOIN inventory i USING (business_id, branch_id)
     WHERE ${OWN} AND inventory_id = item AND i.id = inventory_id ORDER BY a.id
  LOOP
    cost := COALESCE((costs->came.branch_id)::double precision, came.avg_cost_before);
    price := COALESCE((prices->came.document)::double precision, came.unit_cost);
    IF (cost, price) <> (came.avg_cost_before, came.unit_cost) THEN
      UPDATE stock_arrivals SET avg_cost_before = cost, unit_cost = price WHERE ${OWN} AND id = came.id;
    END IF;
    IF came.quantity = 0 THEN
      prices := prices || jsonb_strip_nulls(jsonb_build_object(came.document, COALESCE(NULLIF(cost, 0), (
        SELECT unit_cost FROM stock_arrivals
         WHERE ${OWN} AND branch_id = came.branch_id AND inventory_id = item AND id > came.id AND unit_cost > 0
           AND document NOT IN (SELECT id FROM stock_transfer_lines WHERE ${OWN})
         ORDER BY id LIMIT 1))));
    END IF;
    -- A cost that the arrival does not explain was set by somebody, and holds.
    cost := CASE WHEN ABS(came.cost_after - came.average) > ${EPS} * came.cost_after THEN came.cost_after
                 ELSE average_cost(came.on_hand, cost, came.quantity, price, came.is_free) END;
    costs := costs || jsonb_build_object(came.branch_id, cost);
  END LOOP;
  UPDATE stock_transfer_lines SET unit_cost = COALESCE((prices->id)::double precision, unit_cost)
   WHERE ${OWN} AND inventory_id = item AND outstanding > 0;
  costs := jsonb_strip_nulls(costs || jsonb_build_object('transit', (
    SELECT SUM(outstanding * unit_cost) / SUM(outstanding) FROM stock_transfer_lines
     WHERE ${OWN} AND inventory_id = item AND outstanding > 0)));
  UPDATE inventory SET avg_cost = (costs->branch_id)::double precision
   WHERE ${OWN} AND id = item AND avg_cost <> (costs->branch_id)::double precision;
  RETURN NULL;
END $$;
CREATE CONSTRAINT TRIGGER delivery_undone AFTER DELETE ON stock_arrivals DEFERRABLE INITIALLY DEFERRED
  FOR EACH ROW EXECUTE FUNCTION transfer_reprice();
CREATE CONSTRAINT TRIGGER delivery_entered_again AFTER INSERT ON stock_arrivals DEFERRABLE INITIALLY DEFERRED
  FOR EACH ROW WHEN (NEW.on_hand < 0) EXECUTE FUNCTION transfer_reprice()`;
