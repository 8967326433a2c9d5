// All templates of the frame, as tests need them. The application fetches them in parts.
import "./frame/firstTemplates";
import "./frame/laterTemplates";
import "./update/initialUpdate/templates";
