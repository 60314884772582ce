/*
 * Renders a single tab label with React and nothing of the app, a page with next to no content.
 */
import { createRoot } from "react-dom/client";

const place = document.createElement("div");
document.body.append(place);
createRoot(place).render(<div role="tab">Mirelo</div>);
