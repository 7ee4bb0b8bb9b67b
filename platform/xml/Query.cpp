/*
 * Finds the nodes that an XPath-like query selects. Parser turns the query into Paths, a flat list
 * of steps with bit sets over their indexes; Walker then goes down the tree and carries a set of
 * open steps from parent to child. A predicate without a position holds Paths of its own, which a
 * nested Walker tries from the candidate node. Names in the steps are views into the query, so its
 * characters must outlive the Paths. SelectNodeData joins the two and stops at the limit.
 */
#include "platform/xml/Query.h"

#include <bit>
#include <functional>
#include <optional>

#include "platform/xml/Node.h"

namespace {

struct Predicate;

/// One name of a location path.
struct Step {
  XmlNodeType type = XmlNodeType::Element;
  std::u16string_view name;      ///< as written; "*" for any
  std::u16string_view baseName;  ///< without the prefix
  Text namespaceUri;             ///< of the prefix, when a selection namespace gives it one
  bool last = true;
  std::vector<Predicate> predicates;
};

/// A set of steps, by index.
using Steps = std::uint64_t;
constexpr std::size_t kMaxSteps = 64;

/// The location paths of a union. Their steps lie one behind the other.
struct Paths {
  struct Path {
    bool absolute = false;
    int up = 0;       ///< how many ".." it begins with
    Steps first = 0;  ///< its first step; none for a path that stays where it begins
  };
  std::vector<Path> paths;
  // For "a/b|//c" the steps a, b and c have the indexes 0, 1 and 2; "first" is 1 for the one path
  // and 4 for the other, and "deep" is 4.
  std::vector<Step> steps;
  Steps deep = 0;        ///< steps behind "//"
  Steps attributes = 0;  ///< steps behind "@"
  // How many predicates of these steps give a position; Walk keeps a counter for each. Paths
  // inside a predicate count for themselves.
  std::size_t positions = 0;
};

struct Predicate {
  bool negated = false;
  std::optional<std::uint32_t> position;  ///< else the paths must select something
  std::size_t slot = 0;                   ///< where this position is counted
  Paths paths;
  std::optional<std::u16string_view> value;  ///< that one of the selected nodes must have
};

class Parser {
 public:
  Parser(std::u16string_view query, const std::vector<XmlNamespace>& namespaces)
      : query_(query), rest_(query), namespaces_(namespaces) {}

  Paths Parse() {
    const bool enclosed = Take(u"(");
    Paths paths = ParsePaths();
    if (enclosed) Expect(u")");
    if (!rest_.empty()) Fail();
    return paths;
  }

 private:
  [[noreturn]] void Fail() const {
    throw ComError(E_INVALIDARG, {{}, u"XML", u"The query \"" + Text(query_) + u"\" cannot be read."});
  }
  void SkipBlanks() {
    while (!rest_.empty() && rest_.front() == u' ') rest_.remove_prefix(1);
  }
  // Skips blanks before the token even when the token is not there, and behind it when it is.
  bool Take(std::u16string_view token) {
    SkipBlanks();
    if (!rest_.starts_with(token)) return false;
    rest_.remove_prefix(token.size());
    SkipBlanks();
    return true;
  }
  void Expect(std::u16string_view token) {
    if (!Take(token)) Fail();
  }
  bool IsAtEnd() const { return rest_.empty() || rest_.front() == u'|' || rest_.front() == u')'; }
  std::u16string_view TakeWhile(bool (*belongs)(char16_t)) {
    std::size_t length = 0;
    while (length < rest_.size() && belongs(rest_[length])) ++length;
    const std::u16string_view taken = rest_.substr(0, length);
    rest_.remove_prefix(length);
    return taken;
  }

  Paths ParsePaths() {
    Paths paths;
    do ParsePath(paths);
    while (Take(u"|"));
    return paths;
  }

  void ParsePath(Paths& paths) {
    Paths::Path path;
    bool deep = Take(u"//");
    path.absolute = deep || Take(u"/");
    bool more = !path.absolute || deep || !IsAtEnd();  // "/" alone is the document
    // Leading dots only move the start: "../../a" gives up = 2 and the one step a, while "." alone
    // leaves "first" at 0, which selects the start itself.
    while (more && !deep && !path.absolute && rest_.starts_with(u'.')) {
      if (Take(u"..")) {
        ++path.up;
      } else {
        Expect(u".");
      }
      deep = Take(u"//");
      more = deep || Take(u"/");
    }
    // The remainder keeps the shift below 64; a step with index 64 fails just below.
    if (more) path.first = Steps{1} << (paths.steps.size() % kMaxSteps);
    while (more) {
      const std::size_t index = paths.steps.size();
      if (index == kMaxSteps) Fail();
      Step step = ParseStep(paths);
      if (deep) paths.deep |= Steps{1} << index;
      if (step.type == XmlNodeType::Attribute) paths.attributes |= Steps{1} << index;
      deep = Take(u"//");
      more = deep || Take(u"/");
      // Attributes and texts have nothing beneath them, so they must end a path.
      if (more && step.type != XmlNodeType::Element) Fail();
      step.last = !more;
      paths.steps.push_back(std::move(step));
    }
    paths.paths.push_back(path);
  }

  Step ParseStep(Paths& paths) {
    Step step;
    if (Take(u"@")) step.type = XmlNodeType::Attribute;
    if (Take(u"*")) {
      step.name = u"*";
    } else {
      step.name = TakeWhile([](char16_t c) {
        return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z') || (c >= u'0' && c <= u'9') || c == u'_' ||
               c == u'-' || c == u'.' || c == u':' || c >= 0x80;
      });
      // No name begins with a digit or a dot: a ".." that does not lead the path would select nothing, silently.
      if (step.name.empty() || step.name.front() < u'A') Fail();
      if (step.name == u"text" && Take(u"()")) step.type = XmlNodeType::Text;
      const std::size_t colon = step.name.find(u':');
      // Without a colon, npos + 1 wraps to 0 and the whole name is taken.
      step.baseName = step.name.substr(colon + 1);
      for (const XmlNamespace& known : namespaces_) {
        if (colon != step.name.npos && known.prefix == step.name.substr(0, colon)) step.namespaceUri = known.name;
      }
    }
    while (Take(u"[")) {
      Predicate predicate;
      const std::u16string_view digits = TakeWhile([](char16_t c) { return c >= u'0' && c <= u'9'; });
      // Nine digits fit into 32 bits, so the number built below cannot overflow.
      if (digits.size() > 9) Fail();
      if (!digits.empty()) {
        std::uint32_t position = 0;
        for (const char16_t digit : digits) position = position * 10 + (digit - u'0');
        predicate.position = position;
        predicate.slot = paths.positions++;
      } else {
        predicate.negated = Take(u"not(");
        predicate.paths = ParsePaths();
        if (Take(u"=")) predicate.value = ParseLiteral();
        if (predicate.negated) Expect(u")");
      }
      Expect(u"]");
      step.predicates.push_back(std::move(predicate));
    }
    return step;
  }

  std::u16string_view ParseLiteral() {
    const char16_t quote = rest_.empty() ? 0 : rest_.front();
    const std::size_t end = rest_.find(quote, 1);
    // A literal ends at the next quote of the kind that began it, so a single quote may stand
    // inside double ones; there are no escapes.
    if ((quote != u'\'' && quote != u'"') || end == rest_.npos) Fail();
    const std::u16string_view literal = rest_.substr(1, end - 1);
    rest_.remove_prefix(end + 1);
    return literal;
  }

  std::u16string_view query_;
  std::u16string_view rest_;
  const std::vector<XmlNamespace>& namespaces_;
};

/// Walks the tree once, from the top down, and carries along which steps the children may match. So the nodes come in
/// document order and each comes once, however many ways lead to it.
class Walker {
 public:
  /// Gets the selected nodes; false ends the walk.
  using Visitor = std::function<bool(XmlNodeData&)>;

  Walker(const Paths& paths, const Visitor& visit) : paths_(paths), visit_(visit) {}

  bool Run(XmlNodeData& context) {
    // Paths that begin at the same node are walked together.
    std::vector<std::pair<XmlNodeData*, Steps>> starts;
    for (const Paths::Path& path : paths_.paths) {
      XmlNodeData* origin = path.absolute ? &context.Document() : &context;
      // Going up past the document, or from a node that stands in no tree, gives null, and the
      // path selects nothing.
      for (int i = 0; i < path.up && origin; ++i) origin = origin->Parent();
      if (!origin) continue;
      if (!path.first) {
        if (!visit_(*origin)) return false;
      } else if (!starts.empty() && starts.back().first == origin) {
        starts.back().second |= path.first;
      } else {
        starts.emplace_back(origin, path.first);
      }
    }
    for (const auto& [origin, steps] : starts) {
      if (!Walk(*origin, steps)) return false;
    }
    return true;
  }

 private:
  bool Walk(XmlNodeData& node, Steps open) {
    // New for each parent, so positions count among siblings: "//b[0]" selects the first b under
    // every parent that has one.
    std::vector<std::uint32_t> positions(paths_.positions);
    if (open & paths_.attributes) {
      for (const auto& attribute : node.attributes) {
        if (Match(*attribute, open & paths_.attributes, positions).second && !visit_(*attribute)) return false;
      }
    }
    const Steps steps = open & ~paths_.attributes;
    // A step behind "//" stays open on every level further down; other steps are tried at this
    // level only and give way to those that follow them.
    const Steps stillOpen = open & paths_.deep;
    if (!steps && !stillOpen) return true;
    for (const auto& child : node.children) {
      const auto [next, selected] = Match(*child, steps, positions);
      if (selected && !visit_(*child)) return false;
      const bool goesOn = (next | stillOpen) && child->type == XmlNodeType::Element;
      if (goesOn && !Walk(*child, next | stillOpen)) return false;
    }
    return true;
  }

  /// The steps that follow those which the node matches, and whether it matches a last one.
  std::pair<Steps, bool> Match(XmlNodeData& node, Steps steps, std::vector<std::uint32_t>& positions) {
    std::pair<Steps, bool> result{0, false};
    for (; steps; steps &= steps - 1) {
      const int index = std::countr_zero(steps);
      const Step& step = paths_.steps[index];
      if (!Matches(step, node, positions)) continue;
      result.second |= step.last;
      // This is the bit of the next step: for "a/b", a match of a at index 0 yields 2, the bit of
      // b. The step at index 63 can only be a last one, so no bit is shifted out.
      if (!step.last) result.first |= Steps{2} << index;
    }
    return result;
  }

  static bool Matches(const Step& step, XmlNodeData& node, std::vector<std::uint32_t>& positions) {
    if (step.type != node.type) return false;
    if (step.name == u"*") {
      // "@*" passes over xmlns declarations.
      if (node.IsDeclaration()) return false;
    } else if (!step.namespaceUri.empty() && !node.namespaceUri.empty()) {
      // With a namespace known on both sides the prefix does not matter; else the name must match
      // as written, prefix and all.
      if (step.namespaceUri != node.namespaceUri || step.baseName != node.BaseName()) return false;
    } else if (step.type != XmlNodeType::Text && node.name != step.name) {
      return false;
    }
    for (const Predicate& predicate : step.predicates) {
      // Positions begin at 0, so "a[0]" is the first a. The counter moves only for nodes that
      // passed the predicates before it: "a[@x][1]" counts the a that have an x and takes the
      // second. Without a position, the predicate fails when Holds equals "negated".
      if (predicate.position ? positions[predicate.slot]++ != *predicate.position
                             : Holds(predicate, node) == predicate.negated) {
        return false;
      }
    }
    return true;
  }

  static bool Holds(const Predicate& predicate, XmlNodeData& node) {
    bool found = false;
    const Visitor visit = [&](XmlNodeData& selected) {
      found = !predicate.value || selected.InnerText() == *predicate.value;
      // The first node that fits ends the nested walk; without a value, that is simply the first
      // one selected.
      return !found;
    };
    Walker(predicate.paths, visit).Run(node);
    return found;
  }

  const Paths& paths_;
  const Visitor& visit_;
};

}  // namespace

std::vector<XmlNodeData*> SelectNodeData(XmlNodeData& context, std::u16string_view query, std::size_t limit) {
  // The root above the context must be an XmlDocumentData, for the cast is not checked.
  const Paths paths = Parser(query, static_cast<XmlDocumentData&>(context.Document()).selectionNamespaces).Parse();
  std::vector<XmlNodeData*> found;
  const Walker::Visitor collect = [&](XmlNodeData& node) {
    found.push_back(&node);
    // Tested after adding, so a limit of 1 ends the walk at the first node.
    return found.size() < limit;
  };
  Walker(paths, collect).Run(context);
  return found;
}
